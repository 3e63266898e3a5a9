// What else can be changed about something in the room: the light of a lamp, the side that a door opens to.
#pragma once

#include "app/ui/events/extra_panel_type.h"
#include "app/ui/panels/panel_component.h"
#include "engine/object/scene_object.h"

namespace app {

// Whoever selects it says which of them it has, with UIEvents::Trigger_ShowExtraPanel().
class ComponentExtraOptions final : public PanelComponent {
public:
    ComponentExtraOptions() : PanelComponent(ComponentType::INFO_OPTIONS) {}

    void Build(const ExtraPanelType& first);
    ExtraPanelType Shown() const { return shown; }

private:
    void ShowExtraPanel(ExtraPanelType type);

    engine::Ref<engine::SceneObject> lightingPanel, rotationPanel;
    ExtraPanelType shown = ExtraPanelType::None;
};

}  // namespace app
