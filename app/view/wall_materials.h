// What a wall's three faces are made of.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/graphics/material.h"
#include "engine/time/routine.h"

namespace app {

class WallEntity;
struct DefaultMaterials;
struct MaterialData;

// Every wall has one.
class WallMaterials {
public:
    explicit WallMaterials(WallEntity& wall);
    ~WallMaterials();

    // --- The stored choice, or the default material; the wall runs these ---
    engine::Routine SetFrontWallMaterial(MaterialData materialData);
    engine::Routine SetBackWallMaterial(MaterialData materialData);
    engine::Routine SetFrameWallMaterial(MaterialData materialData);
    void SetWallMaterial(std::function<void(engine::Shared<engine::Material>)> callback,
                         const MaterialData& materialData);

    // --- Undoable changes ---
    void SetMaterialOfActiveFace(engine::Shared<engine::Material> material);
    void SetMaterialOfActiveRoom(engine::Shared<engine::Material> material);  // that face of all its walls

    // The materials of its mouldings (all, or one of each), then those of front, back and frame: copies that
    // no other surface shares.
    std::vector<engine::Shared<engine::Material>> GetMaterials(bool getAllMoldingMaterials) const;

private:
    WallEntity& _wallEntity;
    std::unique_ptr<DefaultMaterials> _defaultMaterials;
};

}  // namespace app
