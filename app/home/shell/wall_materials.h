// What a wall's three faces are made of.
#pragma once

#include <memory>

#include "engine/graphics/material.h"
#include "engine/time/routine.h"

namespace app {

class WallEntity;
struct MaterialData;
struct WallData;

// Every wall has one.
class WallMaterials {
public:
    explicit WallMaterials(WallEntity& wall) : _wallEntity(wall) {}

    // What the wall's records say, or the default material, from the end of this frame on, unless the face
    // gets another one before it has come; the wall runs these.
    engine::Routine SetFrontWallMaterial();
    engine::Routine SetBackWallMaterial();
    engine::Routine SetFrameWallMaterial();

private:
    using SetFace = void (WallEntity::*)(const engine::Shared<engine::Material>& material);
    engine::Routine Load(std::shared_ptr<MaterialData> WallData::*face, SetFace setFace);

    WallEntity& _wallEntity;
};

}  // namespace app
