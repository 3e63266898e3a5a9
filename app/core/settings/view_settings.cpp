/*
 * Turns the configured platform into the layout questions; both phone tests pass through
 * CurrentPlatform, so they throw for an unknown platform too.
 */
#include "app/core/settings/view_settings.h"

#include <stdexcept>

#include "app/core/settings/configuration_installer.h"
#include "engine/host.h"

namespace app {

BuildPlatform CurrentPlatform() {
    const BuildPlatform platform = ConfigurationInstaller::Instance().BuildPlatform();
    if (platform < BuildPlatform::Tablet || platform > BuildPlatform::Desktop) {
        throw std::out_of_range("There is no layout " + std::to_string(static_cast<int>(platform)));
    }
    return platform;
}

bool IsUprightPhone() {
    return CurrentPlatform() == BuildPlatform::Mobile && !IsLowPhone();
}

bool IsLowPhone() {
    const engine::ScreenShape screen = engine::Host::Current().display.Shape();
    // Adding the keyboard back keeps typing from counting as turning: 400 by 350 with a keyboard
    // of 300 gives 400 > 650, false.
    return CurrentPlatform() == BuildPlatform::Mobile && screen.size.x > screen.size.y + screen.keyboard;
}

}  // namespace app
