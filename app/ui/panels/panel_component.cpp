/*
 * Lets a component be shown and hidden from elsewhere by its kind, through two events that it
 * follows from its creation.
 */
#include "app/ui/panels/panel_component.h"

#include "app/ui/events/panel_events.h"
#include "engine/object/scene_object.h"

namespace app {

void PanelComponent::OnCreated() {
    // Makes both listeners; each compares the kind first, since the events reach components of
    // other kinds too.
    const auto follow = [this](bool isVisible) {
        return [this, isVisible](ComponentType type) {
            if (type == myType) Owner().SetActive(isVisible);
        };
    };
    UIEvents::OnShowComponent.Add(this, follow(true));
    UIEvents::OnHideComponent.Add(this, follow(false));
}

}  // namespace app
