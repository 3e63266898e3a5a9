// Two handles on the plan, and a line between them. Fingers find them at every zoom, since they keep their
// size on the screen.
#pragma once

#include <array>

#include "app/ui/pointer/scene_pointer.h"
#include "engine/ui/build.h"

namespace app {

class DragAndDrop : public engine::Component, public PointerUser {
public:
    bool snapMovement = false;
    float snapStep = 50;  // steps in a metre

    float Distance() const;  // in metres

    void OnCreated() override;
    void OnAfterFrame() override;

    bool TakesPress() override;
    void Drag() override;
    void CancelDrag() override;

protected:
    struct Handle {
        engine::Vector3 position;
        engine::Ref<engine::RectTransform> mark;
        engine::Vector2 OnScreen() const;
    };
    std::array<Handle, 2> handles;
    engine::Ref<engine::SceneObject> marks;  // all that it shows

    virtual void Follow() {}  // the handles have moved on the screen

private:
    void Place(engine::Vector3 middle);
    engine::Vector3 Snapped(engine::Vector3 place) const;

    bool isPlaced = false;
    engine::Vector3 lastMiddle;  // of what is seen
    engine::Ref<engine::RectTransform> line;
    Handle* held = nullptr;
    engine::Vector3 before, grip;  // where it was; from there to the finger
};

}  // namespace app
