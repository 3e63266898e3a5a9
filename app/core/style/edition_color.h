// The edition's own colours: of prices, stock and the like. Without a style of its own it has the product's.
#pragma once

#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"

namespace app {

inline engine::Color EditionColor(ApplicationColor color) {
    const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>();
    return (style ? style : ApplicationStyle::BuiltIn())->GetColor(color);
}

}  // namespace app
