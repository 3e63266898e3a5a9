// The ring around the selected object, by which it is turned. Its line and its knob are as big on the screen
// at every zoom. In the plan the knob stands before the object's front, in the view around the home below
// the object, where nothing of it lies behind.
#pragma once

#include <optional>

#include "app/home/plan/measure_label.h"
#include "engine/graphics/camera.h"

namespace app {

class ObjectEntity;

class RotateGizmoController final : public engine::Component {
public:
    static RotateGizmoController& Make(engine::SceneObject& parent);  // hidden

    void ShowAround(ObjectEntity& newObject);  // from now on it follows the object
    void Hide() { Owner().SetActive(false); }
    void SetTurning(bool turning);  // it shows degrees, and in the plan the object's angle

    // What lengths leave in sight: the knob, or while it is under the hand the angle.
    const engine::SceneObject& Handle() const { return isTurning ? angle->Owner() : knob->Owner(); }

    float OuterRadius() const;  // of the ring with its knob, in metres; 0 while it is hidden

    // --- On the screen, in interface units ---
    bool IsKnobAt(engine::Vector2 pointer, float reach = 0) const;  // for a hand that reaches so far
    float DistanceTo(engine::Vector2 pointer) const;                // of the ring with its knob

    // From the object to the pointer, seen from above, in degrees; none above the horizon.
    std::optional<float> DirectionTo(engine::Vector2 pointer) const;

    void OnAfterFrame() override { Follow(); }

private:
    void Follow();
    void Measure();
    void DrawRing();
    void HangKnob(const engine::Camera& camera);
    engine::Vector3 RingPoint(float direction) const;

    engine::Ref<ObjectEntity> object;
    engine::Ref<engine::MeshRenderer> ring, knob;
    engine::Ref<MeasureLabel> angle;
    engine::Bounds shape;  // of the object, in its own space; empty until its model is there
    float reach = 0;       // of the object from its middle, in metres
    float scale = 1;       // metres in an interface unit
    float radius = 0;      // in interface units
    float knobAt = 0;      // from the object's direction, in degrees
    float below = 0;       // the ring, in interface units on the screen
    bool isTurning = false;
};

}  // namespace app
