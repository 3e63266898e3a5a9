// The baseboards and ceiling cornices of a wall, one of each for either face.
#pragma once

#include <memory>

#include "engine/graphics/material.h"

namespace app {

class MoldingEntity;
class WallEntity;
struct MoldingEntityData;

class WallMoldings {
public:
    explicit WallMoldings(WallEntity& wall);

    const std::shared_ptr<MoldingEntityData>& GetEntityData() const { return _entityData; }
    void SetDefaultMoldingData();
    void GenerateAllWallMoldingsData(const std::shared_ptr<MoldingEntityData>& data);
    void GenerateAllWallMoldings();
    void UpdateSelectedWallMoldings();  // of the active face
    void UpdateAdjacentMoldings();      // of the walls before and behind
    void GenerateFrontFaceCeilingCornice(bool regenerate);
    void GenerateBackFaceCeilingCornice(bool regenerate);

    void GenerateMoldingMaterialsFromDataInActiveFace(
        const engine::Shared<engine::Material>& floorMaterial,
        const engine::Shared<engine::Material>& ceilingMaterial);
    void UpdateMoldingMaterials();  // automatic ones follow the floor and the ceiling

    void HideMoldings();
    void ShowMoldings();
    void DestroyMoldings();

    // Null when there is none.
    MoldingEntity* GetBaseboard(bool isFrontFace) const;
    MoldingEntity* GetCeilingCornice(bool isFrontFace) const;

private:
    WallEntity& _wallEntity;
    std::shared_ptr<MoldingEntityData> _entityData;
};

}  // namespace app
