// What stands on a piece of furniture, and on one another there: it goes where the furniture goes.
#pragma once

#include "app/commands/job_command.h"
#include "app/placement/object_pose.h"

namespace app {

class ObjectEntity;

class CarriedObjects {
public:
    explicit CarriedObjects(const ObjectEntity& furniture);

    void Follow() const;  // after the furniture has moved
    // Their part of the edit that has moved it.
    void AddCommands(std::vector<JobCommand>& commands) const;

private:
    struct Carried {
        engine::Ref<ObjectEntity> object;
        ObjectPose before;
    };

    const engine::Ref<const ObjectEntity> furniture;
    const ObjectPose furnitureBefore;
    std::vector<Carried> all;
};

}  // namespace app
