#include "engine/graphics/texture.h"

#include <gtest/gtest.h>

#include <random>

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

// A block made by hand for each way to read one, and the first and last pixel that follow from it.
TEST(TextureTest, EtcBlocksUnpack) {
    using Pixel = std::array<uint8_t, 4>;
    struct Case {
        const char* what;
        BlockFormat format;
        Bytes block;
        Pixel first, last;
    };
    // Grey 0x88 to the left and white to the right, both a little lighter than that.
    const Bytes halves = {0x8F, 0x8F, 0x8F, 0b00000100, 0, 0, 0, 0};
    Bytes halvesWithOpacity = {100, 0x20, 0, 0,
                               0,   0,    0, 7};  // 100 less twice 3, and in the last pixel plus 2 × 14
    halvesWithOpacity.insert(halvesWithOpacity.end(), halves.begin(), halves.end());
    for (const Case& one : {
             Case{"halves", BlockFormat::ETC1, halves, {138, 138, 138, 255}, {255, 255, 255, 255}},
             // Red overflows, so there are two colours, and the second one also lighter and darker.
             Case{"palette",
                  BlockFormat::ETC2_RGB,
                  {0xF9, 0x11, 0xEE, 0xE2, 0x80, 0, 0x80, 0},
                  {221, 17, 17, 255},
                  {235, 235, 235, 255}},
             // Blue overflows, so colours change evenly: black, and greener downward.
             Case{"plane",
                  BlockFormat::ETC2_RGB,
                  {0, 0, 0x04, 0x02, 0, 0, 0x1F, 0xC0},
                  {0, 0, 0, 255},
                  {0, 191, 0, 255}},
             Case{"hole",
                  BlockFormat::ETC2_RGB_A1,
                  {0x80, 0x80, 0x80, 0, 0x80, 0, 0, 0},
                  {132, 132, 132, 255},
                  {0, 0, 0, 0}},
             Case{"opacity",
                  BlockFormat::ETC2_RGBA,
                  halvesWithOpacity,
                  {138, 138, 138, 94},
                  {255, 255, 255, 128}},
         }) {
        const auto texture = Texture::FromBlocks(4, 4, one.format, one.block);
        ASSERT_TRUE(texture) << one.what;
        const Bytes& pixels = texture->Pixels();
        EXPECT_TRUE(std::equal(one.first.begin(), one.first.end(), pixels.begin())) << one.what;
        EXPECT_TRUE(std::equal(one.last.begin(), one.last.end(), pixels.end() - 4)) << one.what;
    }
}

}  // namespace
}  // namespace engine
