// On a tile whose contents can be carried into the scene: tells when they are taken out. A finger holds the
// tile for a moment or pulls it sideways, since its other drags scroll the list around; a mouse drags it
// right away.
#pragma once

#include "engine/object/component.h"
#include "engine/time/event.h"
#include "engine/time/routine.h"
#include "engine/ui/pointer.h"

namespace app {

class PressAndHold final : public engine::Component, public engine::PointerHandler {
public:
    engine::Event<> onTake;

    bool OnPointerDown(const engine::Pointer&) override;
    bool OnPointerUp(const engine::Pointer&) override;
    bool OnDragStart(const engine::Pointer&) override;

private:
    engine::Routine Hold();
    void Take();

    engine::RoutineHandle hold;
};

}  // namespace app
