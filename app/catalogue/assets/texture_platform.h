// Which files hold a texture, for each family of devices, compression and quality.
#pragma once

#include "engine/io/record.h"

namespace app {

// Paths on the server.
struct TextureQuality {
    engine::OptionalText low, medium, high;

    bool IsNullOrEmpty() const { return low.empty() || medium.empty() || high.empty(); }

    ZELMORA_RECORD(TextureQuality, low, medium, high)
};

struct TextureCompression {
    TextureQuality pvrtc, dxt1, dxt5, etc2;

    bool IsNullOrEmpty() const {
        return pvrtc.IsNullOrEmpty() && dxt1.IsNullOrEmpty() && dxt5.IsNullOrEmpty() && etc2.IsNullOrEmpty();
    }

    ZELMORA_RECORD(TextureCompression, pvrtc, dxt1, dxt5, etc2)
};

struct TexturePlatform {
    TextureCompression ios, android, desktop;

    ZELMORA_RECORD(TexturePlatform, ios, android, desktop)
};

}  // namespace app
