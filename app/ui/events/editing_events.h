// What hands are told: by views that change and pages that cover the home, and by the one who selects.
#pragma once

#include "app/core/hub_event.h"

namespace app::SceneEvents {

HUB_EVENT(IdleEditing, ());     // whatever they do ends; they may select
HUB_EVENT(SuspendEditing, ());  // and nothing in the home can be touched
HUB_EVENT(Deselect, ());
HUB_EVENT(SelectionCleared, ());  // whatever has shown or moved it lets go
HUB_EVENT(DeselectInPlan, ());    // parts of the building, which only the plan shows as selected

}  // namespace app::SceneEvents
