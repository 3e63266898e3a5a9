// What a wall's three faces are made of.
#pragma once

#include "engine/graphics/material.h"
#include "engine/time/routine.h"

namespace app {

class WallEntity;
struct MaterialData;

// Every wall has one.
class WallMaterials {
public:
    explicit WallMaterials(WallEntity& wall) : _wallEntity(wall) {}

    // The stored choice, or the default material, from the end of this frame on; the wall runs these.
    engine::Routine SetFrontWallMaterial(MaterialData materialData);
    engine::Routine SetBackWallMaterial(MaterialData materialData);
    engine::Routine SetFrameWallMaterial(MaterialData materialData);

private:
    using SetFace = void (WallEntity::*)(const engine::Shared<engine::Material>& material);
    engine::Routine Load(MaterialData materialData, SetFace setFace);

    WallEntity& _wallEntity;
};

}  // namespace app
