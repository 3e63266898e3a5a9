#include "cloud/texture_file.h"

#include <gtest/gtest.h>

#include <cmath>

#include "cloud/patterns.h"

namespace {

using cloud::Picture;

// Reads a block as a graphics chip does; only the mode that stores the second colour as a difference.
void DecodeBlock(const std::string& file, size_t start, int left, int top, Picture& picture) {
    uint64_t block = 0;
    for (size_t i = 0; i < 8; ++i) block = block << 8 | static_cast<uint8_t>(file[start + i]);
    ASSERT_TRUE(block >> 33 & 1);
    const int tables[8][2] = {{2, 8}, {5, 17}, {9, 29}, {13, 42}, {18, 60}, {24, 80}, {33, 106}, {47, 183}};
    for (int texel = 0; texel < 16; ++texel) {
        const int x = texel / 4, y = texel % 4;
        const bool isSecond = (block >> 32 & 1 ? y : x) >= 2;
        const int* steps = tables[block >> (isSecond ? 34 : 37) & 7];
        const int step = steps[block >> texel & 1] * (block >> (16 + texel) & 1 ? -1 : 1);
        float channels[3];
        for (int channel = 0; channel < 3; ++channel) {
            const int byte = static_cast<int>(block >> (56 - 8 * channel) & 255);
            const int difference = (byte & 7) - (byte & 4) * 2;
            const int base = (byte >> 3) + (isSecond ? difference : 0);
            ASSERT_TRUE(base >= 0 && base < 32) << "would switch the block to another mode";
            channels[channel] = static_cast<float>(std::clamp((base << 3 | base >> 2) + step, 0, 255)) / 255;
        }
        picture.At(left + x, picture.height - 1 - top - y) = {channels[0], channels[1], channels[2], 1};
    }
}

TEST(TextureFileTest, AChipSeesThePictureThatWasPainted) {
    const Picture painted =
        cloud::DrawSky({{0.2f, 0.4f, 0.8f}, {0.9f, 0.9f, 1}, {1, 0.9f, 0.7f}, 30, 40}, 128);
    const std::string file = cloud::WriteTexture(painted);
    ASSERT_EQ(file.substr(0, 4), "PVR\x03");
    ASSERT_EQ(file.size(), 52 + 8 * (32 * 16 + 16 * 8 + 8 * 4 + 4 * 2 + 2 + 1 + 1 + 1))
        << "all sizes down to one texel";

    Picture seen(128, 64);
    size_t start = 52;
    for (int top = 0; top < seen.height; top += 4) {
        for (int left = 0; left < seen.width; left += 4, start += 8)
            DecodeBlock(file, start, left, top, seen);
    }
    double difference = 0;
    for (size_t i = 0; i < seen.pixels.size(); ++i) {
        const engine::Color &a = seen.pixels[i], &b = painted.pixels[i];
        difference += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b);
    }
    EXPECT_LT(difference / static_cast<double>(3 * seen.pixels.size()), 0.02);
}

}  // namespace
