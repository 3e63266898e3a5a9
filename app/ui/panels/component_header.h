// A panel's title, with the cross that closes it and, inside another panel, the way back to that.
#pragma once

#include <string>

#include "app/core/settings/panel_container.h"
#include "app/ui/panels/panel_component.h"
#include "engine/ui/label.h"

namespace app {

class ComponentHeader final : public PanelComponent {
public:
    ComponentHeader() : PanelComponent(ComponentType::HEADER) {}

    void Build(const std::string& title, const bool& isInsideAnother = false);

private:
    void AddWayBack(engine::SceneObject& row);
    void SetTitle(const std::string& title);

    engine::Ref<engine::Label> titleLabel;
};

}  // namespace app
