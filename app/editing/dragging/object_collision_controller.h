// Tells whether an object may stand on its floor where it is, and shows it for the selected one by the colour
// of its outline.
#pragma once

#include "app/placement/object_pose.h"
#include "engine/math/shapes.h"
#include "engine/object/singleton.h"

namespace app {

class ObjectEntity;

class ObjectCollisionController final : public engine::Singleton<ObjectCollisionController> {
public:
    // Whether something would be in a wall there, given the box around it in its own space.
    static bool IsInWall(const engine::Bounds& own, const ObjectPose& pose);
    static bool IsStuck(const ObjectEntity& object);   // in a wall, where only decoration may be
    static bool CanPlace(const ObjectEntity& object);  // in no wall, and above a floor

    void SetCollisionsToObject(ObjectEntity& object);  // the selected one
    void HideCollider() { selectedObject = nullptr; }

    void OnCreated() override;
    void OnAfterFrame() override;

private:
    void SetColorPlaceHolder();

    engine::Ref<ObjectEntity> selectedObject;
    ObjectPose judged;  // where it was then
};

}  // namespace app
