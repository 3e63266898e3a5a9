#include "engine/graphics/texture.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>

#include "engine/graphics/block_texture.h"
#include "engine/time/log.h"

namespace engine {
namespace {

// A red and a green pixel below, a blue and a half-clear white one above.
Bytes FourPixels() {
    return {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 128};
}

TEST(TextureTest, APngComesBackAsItWas) {
    const auto original = Texture::FromPixels(2, 2, FourPixels());
    const auto read = Texture::FromPicture(original->EncodePng());
    ASSERT_TRUE(read);
    EXPECT_EQ(read->Width(), 2);
    EXPECT_EQ(read->Pixels(), FourPixels());
    EXPECT_EQ(read->Pixel(0, 0), (Color{1, 0, 0, 1})) << "the first row is the lowest";
}

TEST(TextureTest, AJpegComesBackNearly) {
    Bytes pixels;
    for (int i = 0; i < 16 * 16; ++i) {
        const uint8_t shade = i / 16 < 8 ? 40 : 220;
        pixels.insert(pixels.end(), {shade, shade, shade, 255});
    }
    const auto read = Texture::FromPicture(Texture::FromPixels(16, 16, pixels)->EncodeJpeg());
    ASSERT_TRUE(read);
    EXPECT_NEAR(read->Pixel(3, 2).r, 40 / 255.0f, 0.02f);
    EXPECT_NEAR(read->Pixel(3, 13).r, 220 / 255.0f, 0.02f);
}

TEST(TextureTest, DamagedFilesAreRefusedAndNeverCrash) {
    const auto log = std::exchange(Log::sink, [](LogLevel, std::string_view) {});
    const auto texture = Texture::FromPixels(2, 2, FourPixels());
    std::mt19937 random(7);
    for (const Bytes& whole : {texture->EncodePng(), texture->EncodeJpeg()}) {
        for (size_t length = 0; length < whole.size(); ++length) {
            EXPECT_FALSE(Texture::FromPicture(Bytes(whole.begin(), whole.begin() + length))) << length;
        }
        for (int i = 0; i < 2000; ++i) {
            Bytes damaged = whole;
            for (int hits = 0; hits < 3; ++hits)
                damaged[random() % damaged.size()] = static_cast<uint8_t>(random());
            // Either refused at once or, when only the packed pixels are hit, read as well as can be.
            if (const auto read = Texture::FromPicture(damaged)) {
                const size_t size = read->Pixels().size();
                EXPECT_TRUE(size == 0 || size == size_t{4} * read->Width() * read->Height());
            }
        }
    }
    EXPECT_FALSE(Texture::FromPicture({'G', 'I', 'F', '8', '9', 'a', 0, 0, 0, 0}));
    EXPECT_FALSE(Texture::FromBlocks(8, 8, BlockFormat::ETC2_RGB, Bytes(31)));
    EXPECT_FALSE(Texture::FromBlocks(8, 8, BlockFormat::ETC2_RGB, Bytes(39), 2));
    Log::sink = log;
}

TEST(TextureTest, ResizingMixesNeighboursAsLight) {
    const auto texture = Texture::FromPixels(2, 1, {0, 0, 0, 255, 255, 255, 255, 255});
    texture->Resize(1, 1);
    EXPECT_NEAR(texture->Pixel(0, 0).r, 188 / 255.0f, 0.01f) << "half the light of white is no half of 255";
}

// Blocks made by hand, one for each way to read one.
TEST(TextureTest, EtcBlocksUnpack) {
    struct Case {
        const char* what;
        BlockFormat format;
        Bytes blocks;
        std::array<std::array<uint8_t, 4>, 2> corners;  // the first pixel and the last
    };
    for (const Case& one : {
             // Left half 0x80 ± table 0, right half 0xFF ± table 1; all choose the small step up.
             Case{"two halves",
                  BlockFormat::ETC1,
                  {0x8F, 0x8F, 0x8F, 0b00000100, 0, 0, 0, 0},
                  {{{138, 138, 138, 255}, {255, 255, 255, 255}}}},
             // Red 31 + 1 is no colour: the palette is 0x11 and 0xEE, the latter with a distance of 3.
             Case{"palette",
                  BlockFormat::ETC2_RGB,
                  {0b11111001, 0x11, 0xEE, 0b11100010, 0x80, 0, 0x80, 0},
                  {{{221, 17, 17, 255}, {235, 235, 235, 255}}}},
             // All three colours of a plane are black except that green grows downward.
             Case{"hole",
                  BlockFormat::ETC2_RGB_A1,
                  {0x80, 0x80, 0x80, 0b00000000, 0xFF, 0xFF, 0, 0},
                  {{{0, 0, 0, 0}, {0, 0, 0, 0}}}},
             Case{"opacity",
                  BlockFormat::ETC2_RGBA,
                  {100, 0x20, 0, 0, 0, 0, 0, 7, 0x8F, 0x8F, 0x8F, 0b00000100, 0, 0, 0, 0},
                  {{{138, 138, 138, 94}, {255, 255, 255, 128}}}},
         }) {
        const auto texture = Texture::FromBlocks(4, 4, one.format, one.blocks);
        ASSERT_TRUE(texture) << one.what;
        const Bytes& pixels = texture->Pixels();
        EXPECT_THAT(std::vector(pixels.begin(), pixels.begin() + 4),
                    testing::ElementsAreArray(one.corners[0]))
            << one.what;
        EXPECT_THAT(std::vector(pixels.end() - 4, pixels.end()), testing::ElementsAreArray(one.corners[1]))
            << one.what;
    }
}

}  // namespace
}  // namespace engine
