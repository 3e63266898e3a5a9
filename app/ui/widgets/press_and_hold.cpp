#include "app/ui/widgets/press_and_hold.h"

#include <cmath>

#include "app/ui/events/vibration_events.h"
#include "engine/input/input.h"

namespace app {

using engine::Input;
using engine::Pointer;

static constexpr double SECONDS = 0.3;

bool PressAndHold::OnPointerDown(const Pointer&) {
    hold.Stop();
    if (!Input::IsByMouse()) hold = StartRoutine(Hold());
    return true;
}

bool PressAndHold::OnPointerUp(const Pointer&) {
    hold.Stop();
    return true;
}

// What scrolls isn't held.
bool PressAndHold::OnDragStart(const Pointer& pointer) {
    hold.Stop();
    const engine::Vector2 way = pointer.position - pointer.pressedAt;
    const bool isTaken = Input::IsByMouse() || std::fabs(way.x) > std::fabs(way.y);
    if (isTaken) Take();
    return isTaken;
}

engine::Routine PressAndHold::Hold() {
    co_await engine::Seconds(SECONDS);
    if (Input::Touches().size() == 1) Take();
}

void PressAndHold::Take() {
    UIEvents::Trigger_VibratePop();
    onTake.Raise();
}

}  // namespace app
