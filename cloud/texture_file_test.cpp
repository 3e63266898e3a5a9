/*
 * Packs drawn pictures with WriteTexture, unpacks the largest level with the engine's decoder and
 * compares the colours. The first test also checks the file's size and takes the error texel by
 * texel. The other two shrink both pictures first, so that what counts is the colour of whole
 * areas.
 */
#include "cloud/texture_file.h"

#include <gtest/gtest.h>

#include <cmath>

#include "cloud/patterns.h"
#include "engine/graphics/block_texture.h"

namespace {

using cloud::Picture;

// The largest version, as a graphics chip reads it.
Picture Read(const std::string& file, int width, int height) {
    // The header takes 52 bytes: 4 for the mark, 4 for flags, 8 for the format and nine numbers of
    // 4.
    const engine::Bytes blocks(file.begin() + 52, file.end());
    const engine::Bytes pixels = engine::UnpackBlocks(width, height, engine::BlockFormat::ETC2_RGB, blocks);
    Picture picture(width, height);
    for (int i = 0; i < width * height; ++i) {
        const auto channel = [&](int at) { return static_cast<float>(pixels[4 * i + at]) / 255; };
        // Undoes the writer's order, which begins with the bottom row.
        picture.At(i % width, height - 1 - i / width) = {channel(0), channel(1), channel(2), 1};
    }
    return picture;
}

TEST(TextureFileTest, AChipSeesThePictureThatWasPainted) {
    const Picture painted =
        cloud::DrawSky({{0.2f, 0.4f, 0.8f}, {0.9f, 0.9f, 1}, {1, 0.9f, 0.7f}, 30, 40}, 128);
    const std::string file = cloud::WriteTexture(painted);
    ASSERT_EQ(file.substr(0, 4), "PVR\x03");
    // Sides below 4 still take a whole block, hence the three ones for 4 by 2, 2 by 1 and 1 by 1.
    ASSERT_EQ(file.size(), 52 + 8 * (32 * 16 + 16 * 8 + 8 * 4 + 4 * 2 + 2 + 1 + 1 + 1))
        << "all sizes down to one texel";

    const Picture seen = Read(file, 128, 64);
    double difference = 0;
    for (size_t i = 0; i < seen.pixels.size(); ++i) {
        const engine::Color &a = seen.pixels[i], &b = painted.pixels[i];
        difference += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b);
    }
    EXPECT_LT(difference / static_cast<double>(3 * seen.pixels.size()), 0.02);
}

TEST(TextureFileTest, AGreyFloorIsAsGreyEverywhere) {
    const int size = 256;
    const Picture painted = cloud::DrawPattern("plaster", *engine::Color::FromHex("#A6A39C"), size);
    const Picture seen = cloud::Shrink(Read(cloud::WriteTexture(painted), size, size), 8);
    const Picture wanted = cloud::Shrink(painted, 8);
    // Zero for pure grey, negative towards green. The paint itself has (166 + 156) / 2 - 163 = -2,
    // so the painted picture is the measure, not zero.
    const auto pink = [](const engine::Color& color) { return (color.r + color.b) / 2 - color.g; };
    for (size_t i = 0; i < seen.pixels.size(); ++i)
        ASSERT_NEAR(pink(seen.pixels[i]), pink(wanted.pixels[i]), 3.f / 255);
}

TEST(TextureFileTest, TheSkyAtNightHasNoSquares) {
    const int width = 512;
    const Picture painted = cloud::DrawSky(
        {{0.047f, 0.09f, 0.188f}, {0.165f, 0.231f, 0.361f}, {0.624f, 0.706f, 0.855f}, 30, 220}, width);
    const Picture seen = cloud::Shrink(Read(cloud::WriteTexture(painted), width, width / 2), 4);
    const Picture wanted = cloud::Shrink(painted, 4);
    for (size_t i = 0; i < seen.pixels.size(); ++i) {
        const engine::Color &block = seen.pixels[i], &sky = wanted.pixels[i];
        const float off =
            std::max({std::abs(block.r - sky.r), std::abs(block.g - sky.g), std::abs(block.b - sky.b)});
        // Six bits put a channel's steps about 4 apart, so plain rounding could be off by 2.
        ASSERT_LT(off, 1.2f / 255);
    }
}

}  // namespace
