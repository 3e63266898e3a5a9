// Raw pictures: what is read of them, how they are brightened, and that no file does harm.
#include "app/render/viewing/native_image_adjuster.h"

#include <gtest/gtest.h>

#include <random>

#include "app/render/viewing/test_raw_picture.h"
#include "headless/application.h"

namespace app {
namespace {

using test::RawPicture;
using Adjuster = std::shared_ptr<NativeImageAdjuster>;

// Reading waits for frames, so the tests need an application that runs them. Read keeps it going
// until the promise is settled, and leaves it to the test whether a rejection is right.
class NativeImageAdjusterTest : public testing::Test {
protected:
    engine::Promise<Adjuster> Read(engine::Bytes file) {
        const auto read = NativeImageAdjuster::InitializeImageLibrary(std::move(file));
        EXPECT_TRUE(application.Until([&] { return !read.IsPending(); }));
        return read;
    }
    // How bright the green of a point is, from the lower left.
    static int Green(const engine::Shared<engine::Texture>& texture, int x, int y) {
        // Four bytes make a pixel, and the second of them is green.
        return texture->Pixels()[static_cast<size_t>((y * texture->Width() + x) * 4 + 1)];
    }

    headless::Application application{[] {}};
};

TEST_F(NativeImageAdjusterTest, ReadsPicturesHoweverTheyArePacked) {
    // The light grows along both axes, so that swapped, mirrored or shifted lines show up as wrong
    // values.
    const auto light = [](int x, int y) { return static_cast<float>(x + y) / 100; };
    for (const bool isPacked : {true, false}) {
        for (const bool isGrey : {true, false}) {
            const auto read = Read(RawPicture{50, 37, light, isPacked, isGrey}.File());
            ASSERT_EQ(read.State(), engine::PromiseState::Resolved) << read.Reason();
            const auto picture = read.Get()->CreateOriginalTexture();
            EXPECT_EQ(picture->Width(), 50);
            EXPECT_EQ(picture->Height(), 37);
            EXPECT_NEAR(Green(picture, 20, 36), 255 * std::pow(0.2, 1 / 2.2), 1)
                << "the upper line is the last";
            EXPECT_NEAR(Green(picture, 20, 0), 255 * std::pow(0.56, 1 / 2.2), 1);
            // The blue of the lower left point. A single Y fills all three colours, so there it
            // equals the green.
            EXPECT_EQ(picture->Pixels()[2], isGrey ? Green(picture, 0, 0) : 0);
        }
    }
}

TEST_F(NativeImageAdjusterTest, SlidersBrightenAndChangeTheContrast) {
    // The light is the same everywhere, so averaging doesn't change it, and the preview must match
    // the full picture.
    const Adjuster adjuster = Read(RawPicture{400, 200, [](int, int) { return 0.25f; }}.File()).Get();
    struct Case {
        float brightness, contrast;
        double exposure, gamma;
    };
    // The ends, the middle and points halfway, as each half of a slider has a slope of its own.
    for (const auto& [brightness, contrast, exposure, gamma] : std::vector<Case>{{0.5f, 0.5f, 1, 2.2},
                                                                                 {0, 0.5f, 0, 2.2},
                                                                                 {0.25f, 0.25f, 0.5, 3.6},
                                                                                 {0.75f, 0.75f, 1.5, 1.6},
                                                                                 {1, 1, 2, 1}}) {
        const double expected = 255 * std::pow(0.25 * exposure, 1 / gamma);
        EXPECT_NEAR(Green(adjuster->FinishImageAdjustment(brightness, contrast), 3, 3), expected, 1);
        EXPECT_NEAR(Green(adjuster->AdjustImage(brightness, contrast, 400, 200), 3, 3), expected, 1);
    }
    // 8 percent of the size asked for, not of the picture's 400 by 200. 499 * 8 / 100 is cut to
    // 39.
    const auto preview = adjuster->AdjustImage(0.5f, 0.5f, 1000, 499);
    EXPECT_EQ(preview->Width(), 80);
    EXPECT_EQ(preview->Height(), 39);
}

// A server may send anything.
TEST_F(NativeImageAdjusterTest, NoFileDoesHarm) {
    // A fixed seed, so that a failure can be repeated.
    std::mt19937 random(1);
    const auto below = [&](size_t limit) {
        return std::uniform_int_distribution<size_t>(0, limit - 1)(random);
    };
    int refused = 0;
    for (const bool isPacked : {true, false}) {
        const engine::Bytes sound =
            RawPicture{30, 40, [](int x, int y) { return static_cast<float>(x * y); }, isPacked}.File();
        for (int i = 0; i < 2000; ++i) {
            engine::Bytes damaged = sound;
            // One to four bytes change. Odd rounds hit the whole file, even ones only its first
            // 250 bytes, so that the head gets its share.
            for (size_t changes = below(4) + 1; changes > 0; --changes)
                damaged[below(i % 2 ? damaged.size() : 250)] = static_cast<uint8_t>(below(256));
            // Every tenth file is also cut short, possibly down to nothing.
            if (i % 10 == 0) damaged.resize(below(damaged.size()));
            try {
                // The loader is used directly, which spares 4000 files the wait for frames.
                OpenExrNativeLibraryLoader loader(std::move(damaged));
                while (loader.ReadMore(1000)) {
                }
            } catch (const std::runtime_error&) {
                // Any other kind of exception would fail the test.
                ++refused;
            }
        }
    }
    // Only a lower bound, since a changed byte may just give another valid picture.
    EXPECT_GT(refused, 100);
    EXPECT_EQ(Read({}).State(), engine::PromiseState::Rejected);
}

}  // namespace
}  // namespace app
