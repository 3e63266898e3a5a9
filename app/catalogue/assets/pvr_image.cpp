/*
 * Unwraps a PVR file into a GPU texture without decoding its blocks. The header is copied out and
 * checked, its pixel format number picks an entry of PIXEL_FORMATS, and whatever follows the
 * metadata goes to the texture as blocks. The sizes in the header are only claims, so they are
 * compared with the file's real length or a fixed bound before they are used in arithmetic. Each
 * refusal is logged and gives null.
 */
#include "app/catalogue/assets/pvr_image.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstring>
#include <optional>
#include <string>

#include "engine/graphics/block_texture.h"
#include "engine/time/log.h"

namespace app {
namespace {

using engine::BlockFormat;

constexpr size_t HEADER_SIZE = 52;

struct PixelFormat {
    const char* name;
    std::optional<BlockFormat> format = {};  // none: no browser's GPU can read it
};

// By the container's own numbers.
constexpr std::array<PixelFormat, 41> PIXEL_FORMATS = {{
    {"PVRTC_2bpp_RGB", BlockFormat::PVRTC_RGB_2},
    {"PVRTC_2bpp_RGBA", BlockFormat::PVRTC_RGBA_2},
    {"PVRTC_4bpp_RGB", BlockFormat::PVRTC_RGB_4},
    {"PVRTC_4bpp_RGBA", BlockFormat::PVRTC_RGBA_4},
    {"PVRTC_II_2bpp"},
    {"PVRTC_II_4bpp"},
    {"ETC1", BlockFormat::ETC1},
    {"DXT1", BlockFormat::DXT1},
    {"DXT2"},
    {"DXT3"},
    {"DXT4"},
    {"DXT5", BlockFormat::DXT5},
    {"BC4", BlockFormat::BC4},
    {"BC5", BlockFormat::BC5},
    {"BC6"},
    {"BC7", BlockFormat::BC7},
    {"UYVY"},
    {"YUY2"},
    {"BW1bpp"},
    {"R9G9B9E5"},
    {"RGBG8888"},
    {"GRGB8888"},
    {"ETC2_RGB", BlockFormat::ETC2_RGB},
    {"ETC2_RGBA", BlockFormat::ETC2_RGBA},
    {"ETC2_RGB_A1", BlockFormat::ETC2_RGB_A1},
    {"EAC_R11"},
    {"EAC_RG11"},
    {"ASTC_4x4", BlockFormat::ASTC_4x4},
    {"ASTC_5x4"},
    {"ASTC_5x5", BlockFormat::ASTC_5x5},
    {"ASTC_6x5"},
    {"ASTC_6x6", BlockFormat::ASTC_6x6},
    {"ASTC_8x5"},
    {"ASTC_8x6"},
    {"ASTC_8x8", BlockFormat::ASTC_8x8},
    {"ASTC_10x5"},
    {"ASTC_10x6"},
    {"ASTC_10x8"},
    {"ASTC_10x10", BlockFormat::ASTC_10x10},
    {"ASTC_12x10"},
    {"ASTC_12x12", BlockFormat::ASTC_12x12},
}};

// Expects at least HEADER_SIZE bytes. It copies in pieces because the 52 bytes needn't be the size
// of the struct, which may be padded. The last piece fills nine fields at once, 36 bytes from
// ColorSpace to MetaDataSize, so their order in the struct must stay that of the file.
PVRHeader ReadHeader(const engine::Bytes& file) {
    static_assert(std::endian::native == std::endian::little,
                  "the file's numbers are taken as they lie there");
    PVRHeader header{};
    std::memcpy(&header.Version, &file[0], 4);
    std::memcpy(&header.Flags, &file[4], 4);
    std::memcpy(&header.PixelFormat, &file[8], 8);
    std::memcpy(&header.ColorSpace, &file[16], HEADER_SIZE - 16);
    return header;
}

// Those that a picture of this size can have and the file really holds.
int CountLevels(const PVRHeader& header, BlockFormat format, size_t bytes) {
    const auto longestSide = std::max(header.Width, header.Height);
    // The bit width is the length of a full chain: 256 has 9 levels, from 256 down to 1, and so
    // has 300. If the blocks are too few for that, the smallest levels are given up first; a count
    // of 0 still gives one level.
    int levels = static_cast<int>(std::min<uint32_t>(header.MipMapCount, std::bit_width(longestSide)));
    const auto width = static_cast<int>(header.Width), height = static_cast<int>(header.Height);
    while (levels > 1 && engine::BlockBytes(width, height, format, levels) > bytes) --levels;
    return std::max(levels, 1);
}

}  // namespace

engine::Shared<engine::Texture> PVRImage::ToTexture(const engine::Bytes& file, bool mipChain) {
    const auto refuse = [](const std::string& reason) {
        engine::Log::Error(reason);
        return engine::Shared<engine::Texture>();
    };
    if (file.size() < HEADER_SIZE) return refuse("A texture file ends inside its header");
    const PVRHeader header = ReadHeader(file);
    // The subtraction can't wrap, because the length was checked just before. It also guarantees
    // that the blocks start within the file.
    if (file.size() - HEADER_SIZE < header.MetaDataSize)
        return refuse("A texture file ends inside its metadata");
    // The number is the index in the table, so 22 is ETC2_RGB. Numbers from 41 on have no entry
    // and are refused as uncompressed.
    const bool isKnown = header.PixelFormat < PIXEL_FORMATS.size();
    const PixelFormat pixels = isKnown ? PIXEL_FORMATS[header.PixelFormat] : PixelFormat{"uncompressed"};
    if (!pixels.format) return refuse(std::string("Unsupported PixelFormat! ") + pixels.name);
    constexpr uint32_t LONGEST_SIDE = 16384;
    // Must precede the conversions to int, in which a side above 2147483647 would turn negative.
    if (header.Width > LONGEST_SIDE || header.Height > LONGEST_SIDE)
        return refuse("A texture file claims to be huge");

    // With 15 bytes of metadata the blocks start at byte 67.
    engine::Bytes blocks(file.begin() + static_cast<std::ptrdiff_t>(HEADER_SIZE + header.MetaDataSize),
                         file.end());
    const int levels = mipChain ? CountLevels(header, *pixels.format, blocks.size()) : 1;
    return engine::Texture::FromBlocks(static_cast<int>(header.Width), static_cast<int>(header.Height),
                                       *pixels.format, std::move(blocks), levels);
}

}  // namespace app
