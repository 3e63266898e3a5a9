/*
 * Checks the texture tier on both sides of each memory and screen limit, with a new headless
 * application for every case.
 */
#include "app/core/settings/graphics_quality.h"

#include <gtest/gtest.h>

#include "headless/application.h"

namespace app {
namespace {

TEST(GraphicsQualityTest, GoesByMemoryAndWhereThatIsNotToldByTheScreen) {
    using Tier = TextureQualityType;
    // Up to 256 MB the screen decides; at 257 it no longer does, so even a height of 1440 gives
    // Low.
    const struct {
        int32_t megabytes;
        float screenHeight;
        Tier tier;
    } cases[] = {
        {256, 1079, Tier::Low},    {256, 1080, Tier::Medium}, {256, 1439, Tier::Medium},
        {0, 1440, Tier::High},     {257, 1440, Tier::Low},    {2048, 1440, Tier::Low},
        {2049, 600, Tier::Medium}, {5119, 600, Tier::Medium}, {5120, 600, Tier::High},
    };
    for (const auto& [megabytes, screenHeight, tier] : cases) {
        headless::Application application;
        // Set before the tier is chosen, since HardwareSpecifications reads the device once, in
        // its constructor.
        application.device.memory = engine::MemoryFigures{.physical = megabytes};
        application.display.shape.size.y = screenHeight;
        auto& quality = GraphicsQuality::Instance();
        EXPECT_EQ(quality.TextureQualityType, Tier::High);
        quality.SettingGraphicsQuality();
        EXPECT_EQ(quality.TextureQualityType, tier) << megabytes << " MB, " << screenHeight;
    }
}

}  // namespace
}  // namespace app
