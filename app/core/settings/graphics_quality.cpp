#include "app/core/settings/graphics_quality.h"

#include "engine/host.h"

namespace app {
namespace {

// Megabytes, and pixels of screen height.
constexpr int32_t MinMemorySize = 256, MediumMemorySize = 2048, HighMemorySize = 5120;
constexpr int32_t MediumResolution = 1080, HighResolution = 1440;

TextureQualityType TierFor(int32_t memory, int32_t height) {
    using enum TextureQualityType;
    // So little memory is what devices tell that won't say more; their screen says it instead.
    if (memory <= MinMemorySize)
        return height < MediumResolution ? Low : height < HighResolution ? Medium : High;
    return memory <= MediumMemorySize ? Low : memory < HighMemorySize ? Medium : High;
}

}  // namespace

HardwareSpecifications::HardwareSpecifications() {
    auto& host = engine::Host::Current();
    const engine::ScreenShape screen = host.display.Shape();
    SystemMemorySize = host.device.Memory().physical;
    Resolution.Height = engine::RoundToInt(screen.size.y * screen.pixelRatio);
    Resolution.Width = engine::RoundToInt(screen.size.x * screen.pixelRatio);
}

void GraphicsQuality::SettingGraphicsQuality() {
    TextureQualityType =
        TierFor(GetDeviceMemoryByPlatform(), HardwareSpecifications::Instance().Resolution.Height);
}

int32_t GraphicsQuality::GetDeviceMemoryByPlatform() const {
    return HardwareSpecifications::Instance().SystemMemorySize;
}

}  // namespace app
