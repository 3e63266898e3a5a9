// How fine textures may be on this device, chosen once at the start.
#pragma once

#include <cstdint>

#include "app/core/service.h"

namespace app {

enum class TextureQualityType { High, Medium, Low };

// Facts about the device, taken when they are first asked for.
class HardwareSpecifications : public Service<HardwareSpecifications> {
public:
    HardwareSpecifications();

    int32_t SystemMemorySize = 0;  // megabytes
    struct {
        int32_t Height = 0, Width = 0;
    } Resolution;
    float MaxMemoryUsagePercentage = 90;
};

class GraphicsQuality : public Service<GraphicsQuality> {
public:
    app::TextureQualityType TextureQualityType = app::TextureQualityType::High;

    void SettingGraphicsQuality();
    int32_t GetDeviceMemoryByPlatform() const;
};

}  // namespace app
