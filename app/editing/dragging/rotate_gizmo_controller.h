// The ring around the selected object, by which it is turned. Its line and its knob are as big on the screen
// at every zoom.
#pragma once

#include <optional>

#include "app/home/plan/measure_label.h"

namespace app {

class ObjectEntity;

class RotateGizmoController final : public engine::Component {
public:
    static RotateGizmoController& Make(engine::SceneObject& parent);  // hidden

    void ShowAround(ObjectEntity& newObject);  // from now on it follows the object
    void Hide() { Owner().SetActive(false); }
    void SetTurning(bool turning);  // it shows degrees, and in the plan the object's angle

    const engine::SceneObject& Knob() const { return knob->Owner(); }

    // Whether a press there means the ring. Fingers needn't be as exact as a mouse.
    bool IsAt(engine::Vector2 pointer) const;
    // From the object to the pointer, seen from above, in degrees; none above the horizon.
    std::optional<float> DirectionTo(engine::Vector2 pointer) const;

    void OnAfterFrame() override { Follow(); }

private:
    void Follow();
    void DrawRing();
    engine::Vector3 RingPoint(float direction, float outside = 0) const;  // so many interface units outside

    engine::Ref<ObjectEntity> object;
    engine::Ref<engine::MeshRenderer> ring, knob;
    engine::Ref<MeasureLabel> angle;
    float reach = 0;   // of the object from its middle, in metres
    float scale = 1;   // metres in an interface unit
    float radius = 0;  // in interface units
    bool isTurning = false;
};

}  // namespace app
