/*
 * Computes how many bytes block-compressed textures take, and unpacks the ETC formats to four
 * bytes a pixel. UnpackBlocks walks the blocks row by row and lets UnpackColor find out which way
 * each one is to be read. Opacity has to come second, because storing a colour makes its pixel
 * opaque.
 */
#include "engine/graphics/block_texture.h"

#include <algorithm>
#include <array>

namespace engine {
namespace {

struct BlockShape {
    int width, height, bytes;
    // With 2 here, a texture of 4 by 4 pixels in PVRTC_RGB_4 takes four blocks, 32 bytes instead
    // of 8.
    int leastBlocks = 1;  // across and up
};

BlockShape ShapeOf(BlockFormat format) {
    switch (format) {
        case BlockFormat::ETC1:
        case BlockFormat::ETC2_RGB:
        case BlockFormat::ETC2_RGB_A1:
        case BlockFormat::DXT1:
        case BlockFormat::BC4:
            return {4, 4, 8};
        case BlockFormat::ETC2_RGBA:
        case BlockFormat::DXT5:
        case BlockFormat::BC5:
        case BlockFormat::BC7:
        case BlockFormat::ASTC_4x4:
            return {4, 4, 16};
        case BlockFormat::PVRTC_RGB_2:
        case BlockFormat::PVRTC_RGBA_2:
            return {8, 4, 8, 2};
        case BlockFormat::PVRTC_RGB_4:
        case BlockFormat::PVRTC_RGBA_4:
            return {4, 4, 8, 2};
        case BlockFormat::ASTC_5x5:
            return {5, 5, 16};
        case BlockFormat::ASTC_6x6:
            return {6, 6, 16};
        case BlockFormat::ASTC_8x8:
            return {8, 8, 16};
        case BlockFormat::ASTC_10x10:
            return {10, 10, 16};
        case BlockFormat::ASTC_12x12:
            return {12, 12, 16};
    }
    throw std::invalid_argument("There is no such block format");
}

struct Rgb {
    int r, g, b;
    Rgb operator+(int light) const { return {r + light, g + light, b + light}; }
};

// An ETC block: 64 bits, numbered from the last one.
class EtcBlock {
public:
    explicit EtcBlock(const uint8_t* bytes) {
        // The first byte ends up on top, in bits 63 to 56.
        for (int i = 0; i < 8; ++i) bits = bits << 8 | bytes[i];
    }
    // Named by its highest bit: Field(63, 4) shifts by 60 and keeps bits 63 to 60.
    int Field(int highest, int width) const {
        return static_cast<int>(bits >> (highest - width + 1)) & ((1 << width) - 1);
    }
    bool Bit(int position) const { return bits >> position & 1; }
    // Pixels are numbered downward, column by column.
    int Choice(int pixel) const { return Bit(16 + pixel) * 2 + Bit(pixel); }

private:
    uint64_t bits = 0;
};

// Fills the low bits with a repetition of the high ones, so that the largest value becomes 255: 31
// of 5 bits gives 248 | 7. Works for 4 to 8 bits; with fewer the second shift would be negative.
int Widen(int value, int bits) {
    return value << (8 - bits) | value >> (2 * bits - 8);
}

// Lightened and extrapolated colours may leave the range of a byte, so clamping belongs here.
void Store(uint8_t* pixel, Rgb color) {
    pixel[0] = static_cast<uint8_t>(std::clamp(color.r, 0, 255));
    pixel[1] = static_cast<uint8_t>(std::clamp(color.g, 0, 255));
    pixel[2] = static_cast<uint8_t>(std::clamp(color.b, 0, 255));
    pixel[3] = 255;
}

using BlockPixels = std::array<uint8_t, 64>;  // row by row

// A smooth slope from three colours: at the first pixel, four to its right and four below it. The
// bits skipped between the pieces of a channel are those that make the sums in UnpackColor come
// out as they must for this mode.
void UnpackPlanar(const EtcBlock& block, BlockPixels& out) {
    const Rgb origin{Widen(block.Field(62, 6), 6), Widen(block.Field(56, 1) << 6 | block.Field(54, 6), 7),
                     Widen(block.Field(48, 1) << 5 | block.Field(44, 2) << 3 | block.Field(41, 3), 6)};
    const Rgb across{Widen(block.Field(38, 5) << 1 | block.Field(32, 1), 6), Widen(block.Field(31, 7), 7),
                     Widen(block.Field(24, 6), 6)};
    const Rgb down{Widen(block.Field(18, 6), 6), Widen(block.Field(12, 7), 7), Widen(block.Field(5, 6), 6)};
    for (int y = 0; y < 4; ++y) {
        for (int x = 0; x < 4; ++x) {
            const auto mix = [&](int o, int h, int v) {
                // Adding 2 rounds to the nearest. From 100 to 140 across, x = 3 in the top row
                // gives (120 + 400 + 2) >> 2 = 130. Steep slopes can run below 0 or above 255.
                return (x * (h - o) + y * (v - o) + 4 * o + 2) >> 2;
            };
            Store(&out[(y * 4 + x) * 4], {mix(origin.r, across.r, down.r), mix(origin.g, across.g, down.g),
                                          mix(origin.b, across.b, down.b)});
        }
    }
}

void UnpackPalette(const EtcBlock& block, const std::array<Rgb, 4>& palette, bool hasHoles,
                   BlockPixels& out) {
    for (int pixel = 0; pixel < 16; ++pixel) {
        // Turns the numbering by columns into rows: pixel 6 is in column 1 of row 2 and starts at
        // byte 36.
        uint8_t* stored = &out[(pixel % 4 * 4 + pixel / 4) * 4];
        Store(stored, palette[block.Choice(pixel)]);
        // Overwrites the colour just stored, so a hole is black as well as transparent.
        if (hasHoles && block.Choice(pixel) == 2) std::fill_n(stored, 4, 0);
    }
}

// `holes`: the format in which a bit says whether one of the four choices is a hole.
void UnpackColor(const uint8_t* bytes, bool holes, BlockPixels& out) {
    constexpr int LIGHT[8][2] = {{2, 8},   {5, 17},  {9, 29},   {13, 42},
                                 {18, 60}, {24, 80}, {33, 106}, {47, 183}};
    constexpr int DISTANCE[8] = {3, 6, 11, 16, 23, 32, 41, 64};
    const EtcBlock block(bytes);
    // In this format bit 33 speaks of holes and no longer chooses between sums and separate
    // colours, which is why the sums below are taken for it in any case.
    const bool hasHoles = holes && !block.Bit(33);
    std::array<Rgb, 2> halves;
    if (holes || block.Bit(33)) {
        const auto channel = [&](int highest) { return block.Field(highest, 5); };
        // Three bits from -4 to 3: 3 stays 3, 4 becomes -4 and 7 becomes -1.
        const auto step = [&](int highest) { return (block.Field(highest, 3) ^ 4) - 4; };  // with its sign
        const Rgb first{channel(63), channel(55), channel(47)};
        const Rgb second{first.r + step(58), first.g + step(50), first.b + step(42)};
        const auto isOutside = [](int value) { return value < 0 || value > 31; };
        // Sums that no colour can have announce the other three ways to read a block.
        if (isOutside(second.r)) {
            const Rgb a{Widen(block.Field(60, 2) << 2 | block.Field(57, 2), 4), Widen(block.Field(55, 4), 4),
                        Widen(block.Field(51, 4), 4)};
            const Rgb b{Widen(block.Field(47, 4), 4), Widen(block.Field(43, 4), 4),
                        Widen(block.Field(39, 4), 4)};
            // The three bits lie apart: 2 in the upper two and 1 in the lowest make 5, a distance
            // of 32. The first colour stands alone, the second comes with a lighter and a darker
            // one.
            const int distance = DISTANCE[block.Field(35, 2) << 1 | block.Field(32, 1)];
            return UnpackPalette(block, {a, b + distance, b, b + -distance}, hasHoles, out);
        }
        // The order of these tests counts: green is only asked when red is within its range, and
        // blue when both are.
        if (isOutside(second.g)) {
            const int a[3] = {block.Field(62, 4), block.Field(58, 3) << 1 | block.Field(52, 1),
                              block.Field(51, 1) << 3 | block.Field(49, 3)};
            const int b[3] = {block.Field(46, 4), block.Field(42, 4), block.Field(38, 4)};
            // The order of the two colours carries the lowest bit of the distance. Read as one
            // number, 1, 2, 3 is 291 and 1, 2, 4 is 292, so with these as a and b the bit is 0.
            const bool ordered = (a[0] << 8 | a[1] << 4 | a[2]) >= (b[0] << 8 | b[1] << 4 | b[2]);
            const int distance = DISTANCE[block.Field(34, 1) << 2 | block.Field(32, 1) << 1 | ordered];
            const Rgb one{Widen(a[0], 4), Widen(a[1], 4), Widen(a[2], 4)},
                other{Widen(b[0], 4), Widen(b[1], 4), Widen(b[2], 4)};
            return UnpackPalette(
                block, {one + distance, one + -distance, other + distance, other + -distance}, hasHoles, out);
        }
        // Holes aren't passed on: a block of this kind is opaque throughout.
        if (isOutside(second.b)) return UnpackPlanar(block, out);
        // The steps were added in 5 bits, before widening, and the tests above leave only sums
        // from 0 to 31.
        halves = {Rgb{Widen(first.r, 5), Widen(first.g, 5), Widen(first.b, 5)},
                  Rgb{Widen(second.r, 5), Widen(second.g, 5), Widen(second.b, 5)}};
    } else {
        halves = {
            Rgb{Widen(block.Field(63, 4), 4), Widen(block.Field(55, 4), 4), Widen(block.Field(47, 4), 4)},
            Rgb{Widen(block.Field(59, 4), 4), Widen(block.Field(51, 4), 4), Widen(block.Field(43, 4), 4)}};
    }
    const int tables[2] = {block.Field(39, 3), block.Field(36, 3)};
    const bool lyingHalves = block.Bit(32);
    for (int pixel = 0; pixel < 16; ++pixel) {
        // Pixel 6 has x = 1 and y = 2: it belongs to the second half when the halves lie on each
        // other, and to the first when they stand side by side.
        const int x = pixel / 4, y = pixel % 4, half = (lyingHalves ? y : x) / 2,
                  choice = block.Choice(pixel);
        uint8_t* stored = &out[(y * 4 + x) * 4];
        if (hasHoles && choice == 2) {
            std::fill_n(stored, 4, 0);
            continue;
        }
        // The low bit of the choice picks the weaker or stronger light, the high bit makes it
        // darker: choice 3 with table 0 is -8. In a block with holes, choice 0 is the plain
        // colour.
        const int light = hasHoles && choice == 0 ? 0 : LIGHT[tables[half]][choice & 1];
        Store(stored, halves[half] + (choice & 2 ? -light : light));
    }
}

void UnpackOpacity(const uint8_t* bytes, BlockPixels& out) {
    constexpr int STEPS[16][8] = {
        {-3, -6, -9, -15, 2, 5, 8, 14}, {-3, -7, -10, -13, 2, 6, 9, 12}, {-2, -5, -8, -13, 1, 4, 7, 12},
        {-2, -4, -6, -13, 1, 3, 5, 12}, {-3, -6, -8, -12, 2, 5, 7, 11},  {-3, -7, -9, -11, 2, 6, 8, 10},
        {-4, -7, -8, -11, 3, 6, 7, 10}, {-3, -5, -8, -11, 2, 4, 7, 10},  {-2, -6, -8, -10, 1, 5, 7, 9},
        {-2, -5, -8, -10, 1, 4, 7, 9},  {-2, -4, -8, -10, 1, 3, 7, 9},   {-2, -5, -7, -10, 1, 4, 6, 9},
        {-3, -4, -7, -10, 2, 3, 6, 9},  {-1, -2, -3, -10, 0, 1, 2, 9},   {-4, -6, -8, -9, 3, 5, 7, 8},
        {-3, -5, -7, -9, 2, 4, 6, 8}};
    const EtcBlock block(bytes);
    const int base = block.Field(63, 8), times = block.Field(55, 4), table = block.Field(51, 4);
    for (int pixel = 0; pixel < 16; ++pixel) {
        // Each pixel has three bits, from 47 to 45 for the first down to 2 to 0 for the last. Base
        // 100, times 2 and the step -15 give 70; with times 0 the whole block has the base.
        const int opacity = base + STEPS[table][block.Field(47 - 3 * pixel, 3)] * times;
        out[(pixel % 4 * 4 + pixel / 4) * 4 + 3] = static_cast<uint8_t>(std::clamp(opacity, 0, 255));
    }
}

}  // namespace

size_t BlockBytes(int width, int height, BlockFormat format, int levels) {
    const BlockShape shape = ShapeOf(format);
    size_t bytes = 0;
    for (int level = 0; level < levels; ++level) {
        // Blocks that are only partly covered count in full: 10 pixels take 3 blocks of 4.
        const int across = std::max((width + shape.width - 1) / shape.width, shape.leastBlocks);
        const int up = std::max((height + shape.height - 1) / shape.height, shape.leastBlocks);
        // Starting with a size_t keeps the product from overflowing an int.
        bytes += size_t{1} * across * up * shape.bytes;
        // A side stays at 1 while the other still shrinks: 8 by 2 is followed by 4 by 1 and 2 by
        // 1.
        width = std::max(width / 2, 1);
        height = std::max(height / 2, 1);
    }
    return bytes;
}

bool CanUnpack(BlockFormat format) {
    // Goes by the order of the enumerators, so a format put in before ETC2_RGBA would count as one
    // that UnpackBlocks can read.
    return format <= BlockFormat::ETC2_RGBA;
}

// Reads the first level only. The format must pass CanUnpack, and the blocks must hold at least
// what BlockBytes gives for one level.
Bytes UnpackBlocks(int width, int height, BlockFormat format, const Bytes& blocks) {
    Bytes pixels(size_t{4} * width * height);
    const uint8_t* next = blocks.data();
    for (int top = 0; top < height; top += 4) {
        for (int left = 0; left < width; left += 4) {
            const bool hasOpacity = format == BlockFormat::ETC2_RGBA;
            BlockPixels block;
            // With opacity a block has 16 bytes, and the colour is in the second 8.
            UnpackColor(hasOpacity ? next + 8 : next, format == BlockFormat::ETC2_RGB_A1, block);
            if (hasOpacity) UnpackOpacity(next, block);
            next += hasOpacity ? 16 : 8;
            // Blocks may stick out at the right and at the bottom: at a width of 10, the third one
            // gives only 2 pixels to each row.
            for (int y = top; y < std::min(top + 4, height); ++y) {
                std::copy_n(&block[(y - top) * 16], 4 * std::min(4, width - left),
                            &pixels[(size_t{1} * y * width + left) * 4]);
            }
        }
    }
    return pixels;
}

}  // namespace engine
