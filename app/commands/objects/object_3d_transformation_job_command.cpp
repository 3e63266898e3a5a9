#include "app/commands/objects/object_3d_transformation_job_command.h"

#include "app/placement/dragging/object_transform_controller.h"
#include "app/scene/objects/object_entity.h"
#include "app/ui/bars/bar_events.h"

namespace app {

void Object3dTransformationJobCommand::Put(const ObjectPose& pose) {
    _object->Pose().SetPosition(pose.position);
    _object->Pose().SetRotation(pose.rotation);
    _object->RelocateNode();
    ObjectTransformController::Instance()->UpdateUI(*_object);
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

}  // namespace app
