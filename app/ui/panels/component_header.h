// A panel's title, with the cross that closes it and, where one came from another panel, the way back to it.
#pragma once

#include <string>

#include "app/core/hub_event.h"
#include "app/core/options.h"
#include "app/core/settings/panel_container.h"
#include "app/ui/panels/panel_component.h"
#include "engine/ui/label.h"

namespace app {

class ComponentHeader final : public PanelComponent {
public:
    ComponentHeader() : PanelComponent(ComponentType::HEADER) {}

    // The way back is one of the panels' events, such as &UIEvents::Trigger_OpenPreviousInternalPanel.
    using WayBack = HubEvent<void(PanelContainer, const Options&)>*;
    void Build(const std::string& title, const WayBack& wayBack = nullptr);

private:
    void AddWayBack(engine::SceneObject& row, WayBack wayBack);
    void SetTitle(const std::string& title);

    engine::Ref<engine::Label> titleLabel;
};

}  // namespace app
