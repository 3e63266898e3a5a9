/*
 * Builds small texture files in memory and drives PVRImage and the loader with them, without a
 * real device or network. The fixture fills the three paths of one compression, and a test server
 * hands out the files and notes who asked for what. Tests request a texture through the loader,
 * then check the answer, what is left in memory and what reached the server. Quality, memory
 * buffer and loader are reached through shared instances, so a test sets the tier or memory size
 * it needs before it asks.
 */
#include "app/catalogue/assets/texture_compression_loader.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "app/catalogue/assets/pvr_image.h"
#include "app/catalogue/assets/texture_buffering.h"
#include "app/catalogue/test_catalogue.h"
#include "app/core/settings/graphics_quality.h"
#include "headless/application.h"

namespace app {
namespace {

using engine::Bytes;
using testing::ElementsAre;

// An ETC2_RGB block covers 4 by 4 pixels in 8 bytes. A side of 8 so takes 4 blocks, or 32 bytes,
// and the three smaller levels take one block each, which gives the 32 + 8 + 8 + 8 below.
TEST(PVRImageTest, TakesOnlyWhatTheFileReallyHolds) {
    const headless::Application application;
    const auto isTexture = [](const Bytes& file) {
        return static_cast<bool>(PVRImage::ToTexture(file, true));
    };
    EXPECT_TRUE(isTexture(TestTexture(ETC2_RGB, 8, 4, 0, 32 + 8 + 8 + 8)));
    EXPECT_TRUE(isTexture(TestTexture(ETC2_RGB, 8, 4, 0, 32))) << "only the largest level is there";
    // The number of levels comes from the file and can be absurd. What counts is how many the
    // bytes really hold, here one.
    EXPECT_TRUE(isTexture(TestTexture(ETC2_RGB, 8, 0xFFFFFFFF, 0, 32)));
    // One byte less than the largest level needs, so not even that one is whole.
    EXPECT_FALSE(isTexture(TestTexture(ETC2_RGB, 8, 1, 0, 31)));
    // A side of 0x80000008 is 0x20000002 blocks. Squared and times 8 bytes, that wraps to exactly
    // 32 in 32 bits, so a size worked out in 32 bits would seem to match the data.
    EXPECT_FALSE(isTexture(TestTexture(ETC2_RGB, 0x80000008, 1, 0, 32)));
    EXPECT_FALSE(isTexture(TestTexture(ETC2_RGB, 0, 1, 0, 32)));
    EXPECT_FALSE(isTexture(TestTexture(9, 8, 1, 0, 64))) << "a format that no GPU of ours reads";
    EXPECT_FALSE(isTexture(TestTexture(0x61626772, 8, 1, 0, 64)));
    EXPECT_FALSE(isTexture({}));
    // Built whole and shortened afterwards, so the header still announces metadata and blocks that
    // 60 bytes can't hold.
    Bytes cut = TestTexture(ETC2_RGB, 8, 1, 16, 32);
    cut.resize(60);
    EXPECT_FALSE(isTexture(cut));
    // Metadata is passed over: read as blocks, it would be white.
    EXPECT_LT(PVRImage::ToTexture(TestTexture(ETC2_RGB, 4, 1, 16, 8), false)->Pixel(0, 0).r, 0.1f);
}

class TextureCompressionLoaderTest : public testing::Test {
protected:
    // Only Android's etc2 has paths, so these tests rely on the headless device choosing that set.
    // Each file is a single block, the least that makes a texture of 4 by 4.
    TextureCompressionLoaderTest() {
        GraphicsQuality::Instance().TextureQualityType = TextureQualityType::High;
        textures.android.etc2 = {.low = "low", .medium = "medium", .high = "high"};
        for (const std::string file : {"low", "medium", "high"})
            server.files[file] = TestTexture(ETC2_RGB, 4, 1, 0, 8);
    }
    // "yes", "none", or "" when nobody answered.
    std::string Get(EntitySize size = EntitySize::Small) {
        // Answers are appended, so a request answered twice shows up as "yesyes". The string is
        // gone once Get returns, which is why held files are requested without this helper.
        std::string answer;
        loader.GetTexture(
            textures, "oak",
            [&](const engine::Shared<engine::Texture>& one) { answer += one ? "yes" : "none"; }, size, false);
        return answer;
    }

    // Members are made in this order and destroyed in reverse, so the application is there before
    // the server and before the loader's instance is first asked for.
    headless::Application application;
    TestServer server;
    TextureCompressionLoader& loader = TextureCompressionLoader::Instance();
    TexturePlatform textures;
};

TEST_F(TextureCompressionLoaderTest, ChoosesFilesByDeviceAndSize) {
    const auto sizeOf = [](float height, float length, float width) {
        return TextureCompressionLoader::SetupObjectSize({height, length, width});
    };
    // The longest side decides, not the volume: a cube of 499 is still small, while a thin strip
    // of 500 is medium. The next step is at 1500.
    EXPECT_EQ(sizeOf(499, 499, 499), EntitySize::Small);
    EXPECT_EQ(sizeOf(10, 500, 10), EntitySize::Medium);
    EXPECT_EQ(sizeOf(1499, 1499, 1499), EntitySize::Medium);
    EXPECT_EQ(sizeOf(10, 10, 1500), EntitySize::Large);

    // Columns follow the numeric values of EntitySize. At Medium, what was high becomes medium
    // except in the fourth column; at Low that column still gets medium while the others get low.
    const std::pair<TextureQualityType, std::vector<std::string>> tiers[] = {
        {TextureQualityType::High, {"low", "medium", "high", "high", "high"}},
        {TextureQualityType::Medium, {"low", "medium", "medium", "high", "medium"}},
        {TextureQualityType::Low, {"low", "low", "low", "medium", "low"}}};
    for (const auto& [tier, files] : tiers) {
        GraphicsQuality::Instance().TextureQualityType = tier;
        for (int size = 0; size < 5; ++size) {
            EXPECT_EQ(TextureCompressionLoader::GetTexturePath(textures, static_cast<EntitySize>(size)),
                      files[size]);
        }
    }
    // One missing path makes the whole set unusable: Small would take the low file, which is still
    // there, and yet gets nothing.
    textures.android.etc2.high = "";
    EXPECT_EQ(TextureCompressionLoader::GetTexturePath(textures, EntitySize::Small), "");
    EXPECT_EQ(Get(), "none");
}

TEST_F(TextureCompressionLoaderTest, LooksInMemoryThenOnTheDiskThenOnTheServer) {
    EXPECT_EQ(Get(), "yes");
    EXPECT_EQ(Get(), "yes");
    // The marks of use go first, so that clearing the unused slots can also take the texture just
    // fetched. The next Get then has to do without memory.
    TextureBuffering::Instance().ResetUseState();
    TextureBuffering::Instance().ClearUnusedBufferSlots(true);
    EXPECT_EQ(Get(), "yes");
    EXPECT_TRUE(TextureBuffering::Instance().ExistTextureInBuffer("oak-Small-low", EntitySize::Small));
    // Three requests, one download: the second was met from memory and the third from the disk.
    EXPECT_THAT(server.asked, ElementsAre("oak/low"));

    server.files.clear();
    EXPECT_EQ(Get(EntitySize::Large), "none");
    // Starts as true so that only a real answer can turn it false. The Small request then has to
    // turn it back, with a server that has no files left.
    bool isThere = true;
    const auto take = [&](bool answer) { isThere = answer; };
    loader.GetTexture(textures, "oak", take, EntitySize::Large, false);
    EXPECT_FALSE(isThere);
    loader.GetTexture(textures, "oak", take, EntitySize::Small, false);
    EXPECT_TRUE(isThere);
}

TEST_F(TextureCompressionLoaderTest, ManyThatWantOneTextureAtOnceShareIt) {
    // The server keeps this file back until Release, so the three requests below are all open at
    // the same time.
    server.held = {"low"};
    std::set<const engine::Texture*> worn;
    int answers = 0;
    const auto wear = [&](const engine::Shared<engine::Texture>& one) {
        // No texture is counted as an entry of its own, so the size of the set tells failures from
        // textures too.
        worn.insert(one ? &*one : nullptr);
        ++answers;
    };
    for (int i = 0; i < 3; ++i) loader.GetTexture(textures, "oak", wear, EntitySize::Small, false);
    server.Release("low");
    EXPECT_EQ(answers, 3);
    EXPECT_THAT(worn, testing::SizeIs(1));
    EXPECT_THAT(server.asked, ElementsAre("oak/low"));

    // Nobody waits for an answer that has come.
    server.files.clear();
    // Another material, since oak would come from memory. The failure adds null to the set; the
    // second request must ask the server anew instead of getting that failure again.
    loader.GetTexture(textures, "ash", wear, EntitySize::Small, false);
    server.files["low"] = TestTexture(ETC2_RGB, 4, 1, 0, 8);
    loader.GetTexture(textures, "ash", wear, EntitySize::Small, false);
    EXPECT_THAT(worn, testing::SizeIs(3)) << "none, and then the new one";
}

TEST_F(TextureCompressionLoaderTest, MakesNothingWhenMemoryIsShort) {
    // With 95 of 100 in use, memory counts as short although the server has the file.
    HardwareSpecifications::Instance().SystemMemorySize = 100;
    application.device.memory = {.allocated = 95};
    EXPECT_EQ(Get(), "none");
    EXPECT_FALSE(TextureBuffering::Instance().ExistTextureInBuffer("oak-Small-low", EntitySize::Small));
    bool isThere = true;
    loader.GetTexture(
        textures, "oak", [&](bool answer) { isThere = answer; }, EntitySize::Small, false);
    EXPECT_FALSE(isThere);
}

TEST_F(TextureCompressionLoaderTest, SkiesTakeTheDevicesTier) {
    GraphicsQuality::Instance().TextureQualityType = TextureQualityType::Medium;
    bool isThere = false;
    // A sky has no object size to go by, so at the Medium tier it gets the medium file.
    loader.GetTexture(textures, "sky",
                      [&](const engine::Shared<engine::Texture>& one) { isThere = bool(one); });
    EXPECT_TRUE(isThere);
    EXPECT_THAT(server.asked, ElementsAre("sky/medium"));
}

}  // namespace
}  // namespace app
