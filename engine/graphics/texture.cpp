/*
 * Holds a picture as a file, as compressed blocks or as plain pixels, and sends the display
 * whichever fits. Files and blocks are kept packed, and `Pixels` unpacks them when somebody reads.
 * `SetPixels` replaces all three forms, and `Resize` goes through it. Changes end in `Touch`,
 * which raises the version and has the texture told again.
 */
#include "engine/graphics/texture.h"

#include <stdexcept>

#include "engine/graphics/block_texture.h"
#include "engine/graphics/draw_commands.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/picture_file.h"
#include "engine/time/log.h"

namespace engine {

Shared<Texture> Texture::FromPicture(Bytes file) {
    std::string fault;
    // Only the size is checked here, so a file with damaged pixels can still become a texture; its
    // `Pixels` are then empty.
    const auto size = MeasurePicture(file, fault);
    if (!size) {
        Log::Warning("A picture can't be shown: " + fault);
        return nullptr;
    }
    auto texture = Shared<Texture>::Make(size->width, size->height);
    texture->file = std::move(file);
    return texture;
}

Shared<Texture> Texture::FromPixels(int width, int height, Bytes pixels) {
    auto texture = Shared<Texture>::Make(width, height);
    // Throws when the number of bytes doesn't match the size, unlike the other makers, which log
    // and return null.
    texture->SetPixels(width, height, std::move(pixels));
    return texture;
}

Shared<Texture> Texture::FromColor(Color color) {
    const uint32_t rgba = color.ToRgba8();
    // The highest byte comes first: 0xFF000080 becomes 255, 0, 0, 128.
    return FromPixels(1, 1,
                      {static_cast<uint8_t>(rgba >> 24), static_cast<uint8_t>(rgba >> 16),
                       static_cast<uint8_t>(rgba >> 8), static_cast<uint8_t>(rgba)});
}

Shared<Texture> Texture::FromBlocks(int width, int height, BlockFormat format, Bytes blocks, int levels) {
    constexpr int LONGEST_SIDE = 16384;
    // The sides and levels are checked before `BlockBytes` is asked. A side of 16384 halves down
    // to 1 in 15 levels. An 8 by 8 ETC2_RGB texture has four blocks of 8 bytes, so 31 bytes are
    // refused.
    if (width <= 0 || height <= 0 || width > LONGEST_SIDE || height > LONGEST_SIDE || levels < 1 ||
        levels > 15 || blocks.size() < BlockBytes(width, height, format, levels)) {
        Log::Warning("A compressed texture can't be shown: it is damaged or incomplete");
        return nullptr;
    }
    auto texture = Shared<Texture>::Make(width, height);
    texture->format = format;
    texture->blocks = std::move(blocks);
    texture->levels = levels;
    return texture;
}

void Texture::SetLinear(bool numbers) {
    // An equal value neither raises the version nor sends the texture again.
    if (linear == numbers) return;
    linear = numbers;
    Touch();
}

void Texture::SetRepeats(bool repeat) {
    if (repeats == repeat) return;
    repeats = repeat;
    Touch();
}

// Fills the mutable `pixels` on first use and keeps the file or blocks beside them. When unpacking
// fails they stay empty, so the next call tries again.
const Bytes& Texture::Pixels() const {
    if (pixels.empty() && !file.empty()) {
        if (auto picture = DecodePicture(file)) pixels = std::move(picture->pixels);
    } else if (pixels.empty() && !blocks.empty() && CanUnpack(format)) {
        pixels = UnpackBlocks(width, height, format, blocks);
    }
    return pixels;
}

Color Texture::Pixel(int x, int y) const {
    if (x < 0 || y < 0 || x >= width || y >= height) throw std::out_of_range("The texture has no such pixel");
    const Bytes& all = Pixels();
    if (all.empty()) return Color::Clear();
    // Starting with a `size_t` keeps the product from overflowing an int. In a texture 2 wide,
    // pixel 1, 1 starts at byte (1 * 2 + 1) * 4 = 12.
    const uint8_t* pixel = &all[(size_t{1} * y * width + x) * 4];
    return {pixel[0] / 255.0f, pixel[1] / 255.0f, pixel[2] / 255.0f, pixel[3] / 255.0f};
}

void Texture::SetPixels(int newWidth, int newHeight, Bytes newPixels) {
    if (newWidth <= 0 || newHeight <= 0 || newPixels.size() != size_t{4} * newWidth * newHeight) {
        throw std::invalid_argument("A texture takes four bytes for each of its pixels");
    }
    // Drops the file and blocks, which no longer match. It empties `pixels` too, so it has to come
    // before the new ones are stored.
    FreeContent();
    width = newWidth;
    height = newHeight;
    pixels = std::move(newPixels);
    Touch();
}

void Texture::Resize(int newWidth, int newHeight) {
    if (newWidth <= 0 || newHeight <= 0) throw std::invalid_argument("A texture has at least one pixel");
    // This call also fills `pixels`, which the next line reads directly; the encoders below rely
    // on the same order.
    if (Pixels().empty()) return;
    SetPixels(newWidth, newHeight, ResizePicture(width, height, pixels, {newWidth, newHeight}, linear));
}

Bytes Texture::EncodePng() const {
    return Pixels().empty() ? Bytes{} : engine::EncodePng(width, height, pixels);
}

Bytes Texture::EncodeJpeg(int quality) const {
    return Pixels().empty() ? Bytes{} : engine::EncodeJpeg(width, height, pixels, quality);
}

void Texture::Touch() {
    ++version;
    Change(EVERYTHING);
}

void Texture::FreeContent() {
    file = {};
    blocks = {};
    pixels = {};
}

void Texture::Tell(CommandBuffer& changes, uint32_t) {
    const auto fullWidth = static_cast<uint32_t>(width), fullHeight = static_cast<uint32_t>(height);
    // The file goes first, even when its pixels were unpacked here for a reader.
    if (!file.empty()) return draw::Put(changes, draw::TextureFromFile{Number(), linear, repeats, file});
    // The display gives a bit for each format, counted by its place in the enum: DXT1 is 4, so its
    // bit is 16.
    const bool readable = Host::Current().display.BlockFormats() >> static_cast<uint32_t>(format) & 1;
    if (!blocks.empty() && readable) {
        return draw::Put(changes, draw::TextureFromBlocks{Number(), linear, repeats, fullWidth, fullHeight,
                                                          static_cast<uint32_t>(format),
                                                          static_cast<uint32_t>(levels), blocks});
    }
    // Goes on after the warning: with no pixels to show, the command below is sent with a size of
    // 0 by 0.
    if (!blocks.empty() && !CanUnpack(format)) {
        Log::Warning("A compressed texture can't be shown: this device doesn't know its format");
    }
    // Pixels unpacked only for the display aren't kept here as well.
    const Bytes& shown = pixels.empty() && !blocks.empty() && CanUnpack(format)
                             ? Graphics::KeepUntilTold(UnpackBlocks(width, height, format, blocks))
                             : pixels;
    draw::Put(changes, draw::TextureFromPixels{Number(), linear, repeats, shown.empty() ? 0 : fullWidth,
                                               shown.empty() ? 0 : fullHeight, shown});
}

}  // namespace engine
