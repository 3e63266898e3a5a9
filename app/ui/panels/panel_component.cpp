#include "app/ui/panels/panel_component.h"

#include "app/ui/events/panel_events.h"
#include "engine/object/scene_object.h"

namespace app {

void PanelComponent::OnCreated() {
    UIEvents::OnHideComponent.Add(this, [this](ComponentType type) {
        if (type == myType) Owner().SetActive(false);
    });
}

}  // namespace app
