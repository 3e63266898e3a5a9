// Short feedback for fingers.
#pragma once

#include <cstdint>

#include "app/core/hub_event.h"

namespace app {

namespace UIEvents {

HUB_EVENT(Vibrate, (int64_t miliseconds));
HUB_EVENT(VibratePop, ());
HUB_EVENT(VibratePeek, ());

}  // namespace UIEvents

}  // namespace app
