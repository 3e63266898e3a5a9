// Moves or turns an object on a floor.
#pragma once

#include "app/commands/job_command.h"
#include "app/placement/object_pose.h"

namespace app {

class ObjectEntity;
class SceneGroupNode;

class Object3dTransformationJobCommand final : public IJobCommand {
public:
    Object3dTransformationJobCommand(ObjectEntity& object, ObjectPose original, ObjectPose pose);

    void Execute() override { Put(_pose); }
    void Undo() override;
    void Redo() override;
    void Destroy() override {}
    std::string Summary() const override;

private:
    void Put(const ObjectPose& pose);

    engine::Ref<ObjectEntity> _object;
    engine::Ref<SceneGroupNode> _originalGroup;  // which a stored home may have given it
    engine::Ref<SceneGroupNode> _group;          // that it was in when it was undone
    ObjectPose _original, _pose;
};

}  // namespace app
