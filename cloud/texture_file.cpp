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

int Widened(int fiveBits) {
    return fiveBits << 3 | fiveBits >> 2;
}

bool IsSecondHalf(int x, int y, bool isFlipped) {
    return (isFlipped ? y : x) >= 2;
}

// Each texel is its half's base colour, made lighter or darker by one of four steps.
Half FitSteps(const std::array<Texel, 16>& texels, const Texel& base, bool isFlipped, bool isSecond) {
    const auto lightness = [](const Texel& texel) { return (texel[0] + texel[1] + texel[2]) / 3; };
    const int middle = (Widened(base[0]) + Widened(base[1]) + Widened(base[2])) / 3;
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
        half.error += std::abs(std::abs(wanted) - (isLarge ? large : small));
        half.steps |= static_cast<uint32_t>(wanted < 0) << (16 + i) | static_cast<uint32_t>(isLarge) << i;
    }
    return half;
}

uint64_t EncodeBlock(const std::array<Texel, 16>& texels) {
    uint64_t best = 0;
    int leastError = -1;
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
        if (leastError >= 0 && first.error + second.error >= leastError) continue;
        leastError = first.error + second.error;

        uint64_t colors = 0;
        for (int channel = 0; channel < 3; ++channel) {
            colors = colors << 8 | static_cast<uint64_t>(bases[0][channel] << 3 |
                                                         ((bases[1][channel] - bases[0][channel]) & 7));
        }
        const auto tables = static_cast<uint64_t>(first.table << 5 | second.table << 2 | 2 | int{isFlipped});
        best = colors << 40 | tables << 32 | first.steps | second.steps;
    }
    return best;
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
            uint64_t block = EncodeBlock(texels);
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
