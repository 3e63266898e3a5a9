#include "app/browser/light/dir_light_toggle.h"

#include <array>

#include "app/core/texts/localization_helper.h"
#include "app/home/current_project.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/light/light_events.h"
#include "app/view/scenery.h"

namespace app {

static DirectionalLightController& Sun() {
    return *Scenery::Instance().m_dirLightController;
}

DirLightToggle& DirLightToggle::Make(engine::SceneObject& row, LightMode lightMode) {
    struct Preset {
        const char *textId, *name, *icon;
    };
    static constexpr std::array<Preset, 5> PRESETS = {{{"ENV_00", "Amanecer", "sun-horizon"},
                                                       {"ENV_01", "Soleado", "sun"},
                                                       {"ENV_02", "Nublado", "cloud-sun"},
                                                       {"ENV_03", "Atardecer", "mountains"},
                                                       {"ENV_04", "Noche", "moon-stars"}}};
    const auto& [textId, name, icon] = PRESETS.at(static_cast<size_t>(lightMode));
    auto& toggle = DefaultToogleButton::Make<DirLightToggle>(row, Localized(textId, name), icon);
    toggle.lightMode = lightMode;
    return toggle;
}

void DirLightToggle::OnStart() {
    DefaultToogleButton::OnStart();
    UIEvents::OnLightToggleEvent.Add(this, &DirLightToggle::LightToggleEvent);
    LightToggleEvent(lightMode, Sun().GetLightMode());
}

void DirLightToggle::LightToggleEvent(LightMode, LightMode current) {
    m_toggle()->SetOn(current == lightMode);
}

void DirLightToggle::ToggleOn() {
    DefaultToogleButton::ToggleOn();
    if (Sun().GetLightMode() == lightMode) return;  // it only follows
    Sun().SetLightMode(lightMode);
    CurrentProject::Instance().projectHasChanges = true;
}

}  // namespace app
