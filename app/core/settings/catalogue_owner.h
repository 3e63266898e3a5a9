// Whether the catalogue is theirs who have signed in, as far as the service says so.
#pragma once

#include "app/core/settings/configuration_installer.h"

namespace app {

inline bool OwnsCatalogue() {
    ZelmoraGlobalSettings service;
    service.vendorsPanel = true;
    ConfigurationInstaller::Instance().InstallSettings(service);
    return service.vendorsPanel;
}

}  // namespace app
