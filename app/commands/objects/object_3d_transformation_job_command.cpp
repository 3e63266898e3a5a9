/*
 * Moves an object between two stored poses; doing, undoing and redoing all go through Put, which
 * also relocates the node and refreshes the cart number.
 */
#include "app/commands/objects/object_3d_transformation_job_command.h"

#include "app/core/texts/localization_helper.h"
#include "app/home/objects/object_entity.h"
#include "app/home/tree/scene_group_node.h"
#include "app/ui/events/bar_events.h"

namespace app {

Object3dTransformationJobCommand::Object3dTransformationJobCommand(ObjectEntity& object, ObjectPose original,
                                                                   ObjectPose pose)
    : _object(object), _originalGroup(object.GetEntityNode()->GetGroup()), _original(original), _pose(pose) {}

void Object3dTransformationJobCommand::Put(const ObjectPose& pose) {
    pose.GiveTo(*_object);
    _object->RelocateNode();
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

void Object3dTransformationJobCommand::Redo() {
    Put(_pose);
    // Null before the first Undo, or when the object was in no group at that moment.
    if (_group) _group->AddSceneNode(_object->GetEntityNode());
}

void Object3dTransformationJobCommand::Undo() {
    // Read before Put relocates the node, so that Redo can give back the group the object had just
    // now.
    _group = _object->GetEntityNode()->GetGroup();
    Put(_original);
    if (_originalGroup) _originalGroup->AddSceneNode(_object->GetEntityNode());
}

std::string Object3dTransformationJobCommand::Summary() const {
    return Localized("JOB_06", "Objeto movido");
}

}  // namespace app
