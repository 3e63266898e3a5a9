// Short feedback for fingers.
#pragma once

#include "app/core/hub_event.h"

namespace app {

namespace UIEvents {

HUB_EVENT(VibratePop, ());

}  // namespace UIEvents

}  // namespace app
