/*
 * Fills a local settings object first, so that the shared heights change only when the installer
 * reports success.
 */
#include "app/home/rooms/build_measures.h"

#include "app/core/settings/configuration_installer.h"

namespace app {

void BuildMeasures::SetBuildConfiguration() {
    BuildSettings settings;
    if (!ConfigurationInstaller::Instance().InstallSettings(settings)) return;
    buildHeight = settings.buildHeight;
    buildExteriorHeight = settings.buildExteriorHeight;
}

}  // namespace app
