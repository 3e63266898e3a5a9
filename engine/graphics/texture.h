// A picture for materials and the interface. Its first row of pixels is the lowest.
#pragma once

#include <optional>
#include <span>

#include "engine/graphics/asset.h"
#include "engine/host.h"
#include "engine/math/color.h"

namespace engine {

// How a GPU packs blocks of pixels.
enum class BlockFormat : uint32_t {
    ETC1,
    ETC2_RGB,
    ETC2_RGB_A1,
    ETC2_RGBA,
    DXT1,
    DXT5,
    BC4,
    BC5,
    BC7,
    PVRTC_RGB_2,
    PVRTC_RGBA_2,
    PVRTC_RGB_4,
    PVRTC_RGBA_4,
    ASTC_4x4,
    ASTC_5x5,
    ASTC_6x6,
    ASTC_8x8,
    ASTC_10x10,
    ASTC_12x12,
};

class Texture final : public Asset {
public:
    // A PNG or JPEG file. Nobody, and a line in the log, for anything else or a damaged one. The size is
    // known at once; the pixels are only unpacked here when somebody reads them.
    static Shared<Texture> FromPicture(Bytes file);
    // Red, green, blue and opacity, a byte each, from the lower left.
    static Shared<Texture> FromPixels(int width, int height, Bytes pixels);
    static Shared<Texture> FromColor(Color color);
    // Blocks as in the file, from the upper left; smaller levels follow the first. Nobody when data is
    // missing.
    static Shared<Texture> FromBlocks(int width, int height, BlockFormat format, Bytes blocks,
                                      int levels = 1);

    int Width() const { return width; }
    int Height() const { return height; }

    // Holds numbers such as directions rather than colours.
    bool IsLinear() const { return linear; }
    void SetLinear(bool numbers);
    bool Repeats() const { return repeats; }
    void SetRepeats(bool repeat);

    // Red, green, blue and opacity from the lower left; empty when the texture can't be read.
    const Bytes& Pixels() const;
    Color Pixel(int x, int y) const;
    void SetPixels(int newWidth, int newHeight, Bytes newPixels);
    void Resize(int newWidth, int newHeight);  // leaves one that can't be read as it is

    // Empty when the texture can't be read.
    Bytes EncodePng() const;
    Bytes EncodeJpeg(int quality = 100) const;
    // The picture file it was made from, while its pixels are still those; else empty.
    const Bytes& File() const { return file; }
    uint32_t Version() const { return version; }  // differs after every change

private:
    friend class Shared<Texture>;
    Texture(int width, int height) : width(width), height(height) {}
    void Touch();
    void FreeContent() override;
    void Tell(CommandBuffer& changes, uint32_t parts) override;

    int width, height;
    bool linear = false, repeats = true;
    Bytes file;    // PNG or JPEG
    Bytes blocks;  // in `format`
    BlockFormat format{};
    int levels = 1;
    mutable Bytes pixels;
    uint32_t version = 0;
};

}  // namespace engine
