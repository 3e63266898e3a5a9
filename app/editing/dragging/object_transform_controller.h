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

    const engine::SceneObject* Knob() const;  // by which the selected one is turned

    void OnCreated() override;
    void OnFrame() override;

private:
    bool TakesPress() override;
    void StartDrag() override;
    void Drag() override;
    void EndDrag() override;
    void CancelDrag() override;
    void Turn();
    void Release();

    engine::Ref<RotateGizmoController> gizmo;
    engine::Vector2 pressedAt;
    ObjectPose poseAtPress;
    enum class Gesture { None, Move, Turn } gesture = Gesture::None;
    std::optional<FurnitureDrag> move;
    std::optional<CarriedObjects> carried;
    bool wasStuck = false;  // whoever was in a wall may leave it in several steps
    float grip = 0;         // from the object's direction to the hand's, in degrees
};

}  // namespace app
