// Walks the way that its handle is pushed.
#pragma once

#include "engine/ui/build.h"

namespace app {

class VirtualJoystick final : public engine::Component, public engine::PointerHandler {
public:
    static constexpr float AREA = 128;  // its width and height

    static engine::build::Piece Make(engine::SceneObject& parent);

    bool DragsAtOnce() const override { return true; }
    bool OnPointerDown(const engine::Pointer& pointer) override { return Push(pointer); }
    bool OnDragStart(const engine::Pointer& pointer) override { return Push(pointer); }
    bool OnDrag(const engine::Pointer& pointer) override { return Push(pointer); }
    bool OnPointerUp(const engine::Pointer&) override;
    void OnDisabled() override;

private:
    bool Push(const engine::Pointer& pointer);

    engine::Ref<engine::RectTransform> handle;
};

}  // namespace app
