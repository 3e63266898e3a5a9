// The box around a placed object, turned with it.
#pragma once

#include "app/home/objects/object_entity.h"

namespace app {

// In the object's own space; empty while its model is on its way.
inline engine::Bounds OwnBounds(const ObjectEntity& object) {
    if (!object.m_meshRenderer || !object.m_meshRenderer->GetMesh()) return {};
    const engine::MeshRenderer& model = *object.m_meshRenderer;
    return model.GetMesh()->LocalBounds().Transformed(object.Pose().World().Inverse() * model.Pose().World());
}

}  // namespace app
