#include "cloud/texture_file.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>

namespace cloud {

namespace {

using engine::Color;
using Texel = std::array<int, 3>;

constexpr uint64_t ETC2_RGB = 22;

// How far a block's texels may lie from its base colour: a small and a large step for each of the eight
// tables.
constexpr int STEPS[8][2] = {{2, 8}, {5, 17}, {9, 29}, {13, 42}, {18, 60}, {24, 80}, {33, 106}, {47, 183}};

struct Half {
    Texel base;  // five bits a channel
    int table = 0;
    uint32_t steps = 0;  // two bits a texel, in the block's order
    int error = 0;
};

int Widened(int value, int bits) {
    return value << (8 - bits) | value >> (2 * bits - 8);
}

int Squared(int value) {
    return value * value;
}

bool IsSecondHalf(int x, int y, bool isFlipped) {
    return (isFlipped ? y : x) >= 2;
}

// Each texel is its half's base colour, made lighter or darker by one of four steps.
Half FitSteps(const std::array<Texel, 16>& texels, const Texel& base, bool isFlipped, bool isSecond) {
    const auto lightness = [](const Texel& texel) { return (texel[0] + texel[1] + texel[2]) / 3; };
    const int middle = (Widened(base[0], 5) + Widened(base[1], 5) + Widened(base[2], 5)) / 3;
    int farthest = 0;
    for (int i = 0; i < 16; ++i) {
        if (IsSecondHalf(i / 4, i % 4, isFlipped) != isSecond) continue;
        farthest = std::max(farthest, std::abs(lightness(texels[i]) - middle));
    }
    Half half{base};
    while (half.table < 7 && STEPS[half.table][1] < farthest) ++half.table;
    for (int i = 0; i < 16; ++i) {
        if (IsSecondHalf(i / 4, i % 4, isFlipped) != isSecond) continue;
        const int wanted = lightness(texels[i]) - middle;
        const auto [small, large] = STEPS[half.table];
        const bool isLarge = std::abs(wanted) * 2 > small + large;
        const int step = (isLarge ? large : small) * (wanted < 0 ? -1 : 1);
        for (int channel = 0; channel < 3; ++channel)
            half.error += Squared(std::clamp(Widened(base[channel], 5) + step, 0, 255) - texels[i][channel]);
        half.steps |= static_cast<uint32_t>(wanted < 0) << (16 + i) | static_cast<uint32_t>(isLarge) << i;
    }
    return half;
}

struct Block {
    uint64_t bits = 0;
    int error = 0;
};

Block FitHalves(const std::array<Texel, 16>& texels) {
    Block best;
    for (const bool isFlipped : {false, true}) {
        std::array<Texel, 2> bases{};
        for (int i = 0; i < 16; ++i) {
            for (int channel = 0; channel < 3; ++channel) {
                bases[IsSecondHalf(i / 4, i % 4, isFlipped)][channel] += texels[i][channel];
            }
        }
        for (Texel& base : bases) {
            for (int& sum : base) sum = (sum * 31 + 8 * 255 / 2) / (8 * 255);
        }
        // The second base is stored as its difference from the first, which has three bits.
        for (int channel = 0; channel < 3; ++channel) {
            bases[1][channel] = std::clamp(bases[1][channel], bases[0][channel] - 4, bases[0][channel] + 3);
        }
        const Half first = FitSteps(texels, bases[0], isFlipped, false);
        const Half second = FitSteps(texels, bases[1], isFlipped, true);
        const int error = first.error + second.error;
        if (isFlipped && error >= best.error) continue;

        uint64_t colors = 0;
        for (int channel = 0; channel < 3; ++channel) {
            colors = colors << 8 | static_cast<uint64_t>(bases[0][channel] << 3 |
                                                         ((bases[1][channel] - bases[0][channel]) & 7));
        }
        const auto tables = static_cast<uint64_t>(first.table << 5 | second.table << 2 | 2 | int{isFlipped});
        best = {colors << 40 | tables << 32 | first.steps | second.steps, error};
    }
    return best;
}

// Stored with few bits: of the eight ways to round three corners, the one that keeps the block's mean.
// Rounded alike, a grey floor had pink and green patches, and the sky at night consisted of squares.
std::array<int, 3> RoundCorners(const std::array<float, 3>& wanted, int bits) {
    const int highest = (1 << bits) - 1;
    const auto mean = [](const auto& corners) {
        return (2 * corners[0] + 3 * corners[1] + 3 * corners[2]) / 8.f;
    };
    std::array<int, 3> best{};
    float error = 256;
    for (int way = 0; way < 8; ++way) {
        std::array<int, 3> stored{}, wide{};
        for (int corner = 0; corner < 3; ++corner) {
            const float steps = std::clamp(wanted[corner], 0.f, 255.f) * static_cast<float>(highest) / 255;
            stored[corner] = std::min(static_cast<int>(steps) + (way >> corner & 1), highest);
            wide[corner] = Widened(stored[corner], bits);
        }
        const float off = std::abs(mean(wide) - mean(wanted));
        if (off >= error) continue;
        best = stored;
        error = off;
    }
    return best;
}

// The colours change evenly from the block's first texel to what the fifth would be, across and down.
Block FitPlane(const std::array<Texel, 16>& texels) {
    constexpr int BITS[3] = {6, 7, 6};
    uint64_t corners[3][3];  // by channel: the first, across, down
    Block block;
    for (int channel = 0; channel < 3; ++channel) {
        float middle = 0, across = 0, down = 0;
        for (int i = 0; i < 16; ++i) {
            const auto value = static_cast<float>(texels[i][channel]);
            middle += value / 16;
            across += value * (static_cast<float>(i / 4) - 1.5f) / 20;
            down += value * (static_cast<float>(i % 4) - 1.5f) / 20;
        }
        const float first = middle - 1.5f * (across + down);
        const int bits = BITS[channel];
        const auto stored = RoundCorners({first, first + 4 * across, first + 4 * down}, bits);
        std::copy(stored.begin(), stored.end(), corners[channel]);
        const int wide[] = {Widened(stored[0], bits), Widened(stored[1], bits), Widened(stored[2], bits)};
        for (int i = 0; i < 16; ++i) {
            const int value =
                (i / 4 * (wide[1] - wide[0]) + i % 4 * (wide[2] - wide[0]) + 4 * wide[0] + 2) >> 2;
            block.error += Squared(std::clamp(value, 0, 255) - texels[i][channel]);
        }
    }
    const auto& [red, green, blue] = corners;
    block.bits = red[0] << 57 | (green[0] >> 6) << 56 | (green[0] & 63) << 49 | (blue[0] >> 5) << 48 |
                 (blue[0] >> 3 & 3) << 43 | (blue[0] & 7) << 39 | (red[1] >> 1) << 34 | 1ull << 33 |
                 (red[1] & 1) << 32 | green[1] << 25 | blue[1] << 19 | red[2] << 13 | green[2] << 6 | blue[2];
    // Read as halves, red and green would be possible colours and blue wouldn't: this is how chips tell.
    block.bits |= (block.bits >> 58 & 1) << 63 | (block.bits >> 50 & 1) << 55;
    block.bits |= (block.bits >> 43 & 3) + (block.bits >> 40 & 3) >= 4 ? 7ull << 45 : 1ull << 42;
    return block;
}

template <typename Number>
void Append(std::string& file, Number number) {
    file.append(reinterpret_cast<const char*>(&number), sizeof number);
}

// Rows are stored from the bottom of the picture.
void AppendBlocks(std::string& file, const Picture& picture) {
    for (int top = 0; top < std::max(4, picture.height); top += 4) {
        for (int left = 0; left < std::max(4, picture.width); left += 4) {
            std::array<Texel, 16> texels;
            for (int i = 0; i < 16; ++i) {
                const int x = std::min(left + i / 4, picture.width - 1),
                          y = std::min(top + i % 4, picture.height - 1);
                const Color& color = picture.At(x, picture.height - 1 - y);
                texels[i] = {static_cast<int>(std::lround(color.r * 255)),
                             static_cast<int>(std::lround(color.g * 255)),
                             static_cast<int>(std::lround(color.b * 255))};
            }
            const Block plane = FitPlane(texels);
            const Block halves = FitHalves(texels);
            // Another hue is seen sooner than a line that is a little softer.
            uint64_t block = (plane.error < 2 * halves.error ? plane : halves).bits;
            for (int byte = 0; byte < 8; ++byte, block <<= 8) file += static_cast<char>(block >> 56);
        }
    }
}

}  // namespace

std::string WriteTexture(Picture picture) {
    const auto levels =
        static_cast<uint32_t>(std::bit_width(static_cast<uint32_t>(std::max(picture.width, picture.height))));
    std::string file = "PVR\x03";
    Append(file, uint32_t{0});  // flags
    Append(file, ETC2_RGB);
    Append(file, uint32_t{1});  // sRGB
    Append(file, uint32_t{0});  // channels are bytes
    Append(file, static_cast<uint32_t>(picture.height));
    Append(file, static_cast<uint32_t>(picture.width));
    for (const uint32_t count : {1u, 1u, 1u, levels, 0u})
        Append(file, count);  // depth, surfaces, faces, …, metadata
    for (uint32_t level = 0; level < levels; ++level) {
        AppendBlocks(file, picture);
        picture = Shrink(picture, 2);
    }
    return file;
}

}  // namespace cloud
