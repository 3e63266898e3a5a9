// The bar beside the home, or below it on an upright phone, whose buttons open the side panels.
#pragma once

#include <map>

#include "app/core/settings/panel_container.h"
#include "app/core/settings/panel_type.h"
#include "app/core/settings/view_settings.h"
#include "app/ui/events/button_panel_type.h"
#include "engine/ui/build.h"

namespace app {

class PanelBarComponent final : public engine::Component {
public:
    static constexpr ViewSettings<float> THICKNESS{.Tablet = 72, .Mobile = 68, .Desktop = 72};

    static PanelBarComponent& Make(engine::SceneObject& bars);

    void OnCreated() override;
    void Dock();  // anew when the window has changed
    void OnPanelShown(PanelContainer container, PanelType type);

private:
    engine::Button& AddButton(ButtonPanelType type, const char* icon, const std::string& name);

    void OnPanelBarToggleClick(ButtonPanelType type, bool isOn);
    void OpenOrClose();
    void Mark(ButtonPanelType type);  // the button whose panel is to be seen

    std::map<ButtonPanelType, engine::Ref<engine::Button>> toggleList;
    engine::Ref<engine::RectTransform> ground, edge;  // the latter is a line towards the home
    PanelType currentType = PanelType::NONE;          // of the side container
};

}  // namespace app
