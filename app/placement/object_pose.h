// Where an object is and how it is turned, to notice that it has moved, or to put it back.
#pragma once

#include "engine/object/scene_object.h"

namespace app {

struct ObjectPose {
    engine::Vector3 position;
    engine::Quaternion rotation;

    static ObjectPose Of(const engine::Component& object) {
        return {object.Pose().Position(), object.Pose().Rotation()};
    }
    void GiveTo(const engine::Component& object) const {
        object.Pose().SetPosition(position);
        object.Pose().SetRotation(rotation);
    }
    bool operator==(const ObjectPose&) const = default;
};

}  // namespace app
