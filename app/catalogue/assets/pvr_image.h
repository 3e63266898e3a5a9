// A texture file in the container format PVR, version 3: a header, metadata, and blocks for the GPU.
#pragma once

#include <cstdint>

#include "engine/graphics/texture.h"

namespace app {

struct PVRHeader {
    uint32_t Version, Flags;
    uint64_t PixelFormat;
    uint32_t ColorSpace, ChannelType, Height, Width, Depth, NumSurfaces, NumFaces, MipMapCount, MetaDataSize;
};

class PVRImage {
public:
    // Null, with a line in the log, for a file that is damaged, too short or in an unsupported pixel format.
    // Without mipChain only the largest level is used.
    static engine::Shared<engine::Texture> ToTexture(const engine::Bytes& file, bool mipChain);
};

}  // namespace app
