// By which a finger pulls something up or down.
#pragma once

#include "engine/object/component.h"
#include "engine/time/event.h"
#include "engine/ui/pointer.h"

namespace app {

class PullGrip final : public engine::Component, public engine::PointerHandler {
public:
    engine::Event<float> onPull;  // upward, in interface units
    engine::Event<> onLetGo;

    bool OnDragStart(const engine::Pointer& pointer) override { return OnDrag(pointer); }
    bool OnDrag(const engine::Pointer& pointer) override {
        onPull.Raise(pointer.movement.y);
        return true;
    }
    bool OnDragEnd(const engine::Pointer&) override {
        onLetGo.Raise();
        return true;
    }
};

}  // namespace app
