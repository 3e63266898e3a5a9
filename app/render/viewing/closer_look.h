// Lets people look closely at a picture: two fingers or the wheel bring it nearer, a finger or the mouse
// moves it.
#pragma once

#include "engine/ui/pointer.h"
#include "engine/ui/rect_transform.h"

namespace app {

// On an element around the picture, which stands in the middle of its parent.
class CloserLook final : public engine::Component, public engine::PointerHandler {
public:
    void OnCreated() override;
    void Watch(engine::RectTransform& newPicture);  // from as far as it was put there

    bool OnPinch(const engine::Pointer& pointer) override;
    bool OnDragStart(const engine::Pointer& pointer) override { return OnDrag(pointer); }
    bool OnDrag(const engine::Pointer& pointer) override;

private:
    void Place(float scale, engine::Vector2 middle);

    engine::Ref<engine::RectTransform> picture;
};

}  // namespace app
