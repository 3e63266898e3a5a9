#include "app/ui/widgets/menu_logo.h"

#include "app/core/settings/configuration_installer.h"
#include "engine/ui/build.h"

namespace app {

void AddMenuLogo(engine::SceneObject& parent) {
    constexpr float HEIGHT = 26;
    const auto& settings = ConfigurationInstaller::Instance();
    const auto style = settings.InstallSettings<ApplicationStyle>();
    auto logo = style ? style->zelmoraLogoMenus.ToSprite() : nullptr;
    if (!logo) logo = settings.GetDefaultApplicationStyle()->zelmoraLogoMenus.ToSprite();
    const engine::Vector2 size = logo->area.Size();
    engine::build::PictureOf(parent, logo, HEIGHT * size.x / size.y, HEIGHT);
}

}  // namespace app
