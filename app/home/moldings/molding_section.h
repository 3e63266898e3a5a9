// A piece of a baseboard or cornice between two points.
#pragma once

#include "engine/graphics/material.h"
#include "engine/math/quaternion.h"
#include "engine/object/object.h"

namespace engine {
class MeshRenderer;
class SceneObject;
}  // namespace engine

namespace app {

class MoldingSection {
public:
    engine::Ref<engine::SceneObject> moldingObject;  // a metre long along its x axis
    engine::Ref<engine::MeshRenderer> moldingObjectRenderer;
    engine::Shared<engine::Material> material;

    // Stretches the object from start to end.
    void SetupMoldingSection(engine::SceneObject& newMoldingObject, engine::Vector3 startPosition,
                             engine::Vector3 endPosition, engine::Quaternion rotationOffset,
                             bool inverseScale);

    engine::Shared<engine::Material> GetMaterial() const;  // what it shows, or last showed
    void UnassignObject();
};

}  // namespace app
