#include "app/editing/wall_build_mode.h"

#include "app/core/settings/configuration_installer.h"

namespace app {

void WallBuildMode::SetBuildConfiguration() {
    BuildSettings settings;
    if (!ConfigurationInstaller::Instance().InstallSettings(settings)) return;
    buildHeight = settings.buildHeight;
    buildExteriorHeight = settings.buildExteriorHeight;
}

}  // namespace app
