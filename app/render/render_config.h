// Which sizes and qualities the service offers for pictures.
#pragma once

#include <algorithm>

#include "app/core/settings/render_options.h"
#include "app/net/records/render_button_json.h"

namespace app {

inline bool operator==(const RenderResolution& a, const RenderResolution& b) {
    return a.width == b.width && a.height == b.height;
}

// --- As the service tells it ---

struct RenderOptionJson {
    engine::OptionalText defaultValue, defaultValue360;
    std::vector<engine::OptionalText> values, values360;

    ZELMORA_RECORD(RenderOptionJson, defaultValue, defaultValue360, values, values360)
};

struct RenderConfigJson {
    engine::OptionalText _id;
    RenderOptionJson sl, resolutions;  // such as "150" and "1920x1080"

    ZELMORA_RECORD(RenderConfigJson, _id, sl, resolutions)
};

// --- As the panel needs it ---

template <class Value>
struct RenderChoice {
    Value defaultValue{};
    std::vector<Value> options;

    size_t GetDefaultOptionIndex() const {  // the first one when the default isn't offered
        const auto found = std::find(options.begin(), options.end(), defaultValue);
        return found == options.end() ? 0 : static_cast<size_t>(found - options.begin());
    }
};
using RenderConfigQuality = RenderChoice<int32_t>;  // sampling levels
using RenderConfigResolution = RenderChoice<RenderResolution>;

struct RenderConfig {
    RenderConfigQuality quality, quality360;
    RenderConfigResolution resolution, resolution360;

    const RenderConfigQuality& GetRenderQuality(RenderImageType type) const {
        return type == RenderImageType::image360 ? quality360 : quality;
    }
    const RenderConfigResolution& GetRenderResolution(RenderImageType type) const {
        return type == RenderImageType::image360 ? resolution360 : resolution;
    }
    bool Offers(RenderImageType type) const {
        return !GetRenderQuality(type).options.empty() && !GetRenderResolution(type).options.empty();
    }

    // Throws when a value can't be read.
    static RenderConfig Of(const RenderConfigJson& document);
};

}  // namespace app
