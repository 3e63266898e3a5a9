// Two buttons that bring the home nearer and move it away for as long as they are held.
#pragma once

#include "app/ui/events/zoom_mode.h"
#include "engine/ui/build.h"

namespace app {

class CameraBarZoomComponent final : public engine::Component {
public:
    static void Make(engine::SceneObject& scene);  // phones have none: there, two fingers do it

    void OnCreated() override;
    void OnAfterFrame() override;
};

// On a button's object.
class CameraBarZoomButton final : public engine::Component, public engine::PointerHandler {
public:
    ZoomMode mode = ZoomMode::ZoomIn;

    bool OnPointerDown(const engine::Pointer&) override;
    bool OnPointerUp(const engine::Pointer&) override;
    void OnStart() override;
    void OnDisabled() override;

private:
    void OnClick();
    engine::Routine ZoomABit();

    bool wasHeld = false;  // by a pointer, whose click then means no more
};

}  // namespace app
