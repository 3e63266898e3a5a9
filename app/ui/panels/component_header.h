// A panel's title, with the cross that closes it and, where one came from another panel, the way back to it.
#pragma once

#include <string>

#include "app/core/hub_event.h"
#include "app/core/options.h"
#include "app/core/settings/panel_container.h"
#include "app/ui/panels/panel_component.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

namespace app {

class ComponentHeader : public PanelComponent {
public:
    ComponentHeader() : PanelComponent(ComponentType::HEADER) {}

    // The way back is one of the panels' events, such as &UIEvents::Trigger_OpenPreviousInternalPanel.
    using WayBack = HubEvent<void(PanelContainer, const Options&)>*;
    void Build(const std::string& title, const WayBack& wayBack = nullptr);
    // Something else may stand there, where a panel is low and says its title once more.
    engine::SceneObject& PlaceOfTitle();

protected:
    void ShowWayBack(bool isThere);
    void SetTitle(const std::string& title);

    engine::Ref<engine::Label> titleLabel;
    engine::Ref<engine::Button> backButton;

private:
    engine::Ref<engine::SceneObject> row;
};

}  // namespace app
