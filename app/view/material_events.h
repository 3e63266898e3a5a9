// What is told about materials and mouldings.
#pragma once

#include "app/core/hub_event.h"

namespace app::UIEvents {

HUB_EVENT(CleanButtonConfiguration, ());  // there may be something to clean now, or no longer
HUB_EVENT(UpdatedWallMolding, ());

}  // namespace app::UIEvents
