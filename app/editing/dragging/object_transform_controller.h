// Moves and turns the selected object on a floor: by the object itself, or by the ring around it.
#pragma once

#include <optional>

#include "app/commands/objects/carried_objects.h"
#include "app/editing/dragging/furniture_drag.h"
#include "app/placement/object_pose.h"
#include "app/ui/pointer/scene_pointer.h"

namespace app {

class ObjectEntity;
class RotateGizmoController;

class ObjectTransformController final : public engine::Singleton<ObjectTransformController>, PointerUser {
public:
    engine::Ref<ObjectEntity> selectedAsset;
    bool blockMovement = false;  // while a ruler is dragged

    void SetSelectedObject(ObjectEntity& newAsset);
    void ClearElementSelected();  // what is being dragged goes back

    const engine::SceneObject* Handle() const;     // of the selected one, which stays in sight
    float RingRadius() const;                      // around it, in metres; 0 without a ring
    bool IsKnobAt(engine::Vector2 pointer) const;  // by which it is turned

    void OnCreated() override;
    void OnFrame() override;

private:
    enum class Gesture { None, Move, Turn };

    bool TakesPress() override;
    void StartDrag() override;
    void Drag() override;
    void EndDrag() override;
    void CancelDrag() override;
    bool IsSelectedAt(engine::Vector2 place) const;
    Gesture MeaningOf(engine::Vector2 press) const;
    void Turn();
    void Release();

    engine::Ref<RotateGizmoController> gizmo;
    engine::Vector2 pressedAt;
    ObjectPose poseAtPress;
    Gesture gesture = Gesture::None;
    std::optional<FurnitureDrag> move;
    std::optional<CarriedObjects> carried;
    bool wasStuck = false;  // whoever was in a wall may leave it in several steps
    float grip = 0;         // from the object's direction to the hand's, in degrees
};

}  // namespace app
