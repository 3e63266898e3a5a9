// The baseboards and ceiling cornices of a wall, one of each for either face.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "app/rooms/moldings/moldings_id.h"
#include "engine/graphics/material.h"
#include "engine/object/object.h"

namespace app {

class ILocationBehaviour;
class MoldingEntity;
class WallEntity;
class WallObjectEntity;
struct MoldingData;
struct MoldingEntityData;

// A face has a moulding when its record names a profile and a room lies before it. It shows while the face
// does. Automatic materials follow the room's floor or ceiling.
class WallMoldings {
public:
    using Material = engine::Shared<engine::Material>;
    using Materials = std::vector<Material>;

    explicit WallMoldings(WallEntity& wall) : _wallEntity(wall) {}

    // --- The records: the wall stores the very ones that change here ---
    const std::shared_ptr<MoldingEntityData>& GetEntityData() const { return _entityData; }
    void SetDefaultMoldingData();
    void GenerateAllWallMoldingsData(const std::shared_ptr<MoldingEntityData>& data);  // completes them
    MoldingData& GetBaseboardMoldingData(bool isFrontFace) const { return Record(BASEBOARD, isFrontFace); }
    MoldingData& GetCeilingCorniceMoldingData(bool isFrontFace) const { return Record(CORNICE, isFrontFace); }
    MoldingData& GetSelectedBaseboardMoldingData() const { return Record(BASEBOARD, IsFrontSelected()); }
    MoldingData& GetSelectedCeilingCorniceMoldingData() const { return Record(CORNICE, IsFrontSelected()); }

    // --- Laying them, after the wall or its surroundings have changed ---
    // To regenerate makes the pieces anew, as another profile needs.
    void GenerateFrontFaceBaseboard(bool regenerate) { Generate(BASEBOARD, true, regenerate); }
    void GenerateBackFaceBaseboard(bool regenerate) { Generate(BASEBOARD, false, regenerate); }
    void GenerateFrontFaceCeilingCornice(bool regenerate) { Generate(CORNICE, true, regenerate); }
    void GenerateBackFaceCeilingCornice(bool regenerate) { Generate(CORNICE, false, regenerate); }
    void GenerateAllWallMoldings();
    void UpdateSelectedWallMoldings();  // of the active face
    void UpdateAdjacentMoldings();      // of the walls before and behind
    // Around an object that has come, gone or moved: doors interrupt both baseboards, wardrobes one.
    void UpdateBaseboards(const WallObjectEntity& wallObject, bool hasFaceChanged);
    void UpdateMoldings(const WallObjectEntity& wallObject, bool hasFaceChanged);  // cornices, too

    // --- Visibility ---
    void ShowMoldings();  // of the faces that are shown
    void HideMoldings();
    void ShowCeilingCornice(bool isFrontFace) { Show(CORNICE, isFrontFace); }
    void HideCeilingCornice(bool isFrontFace) { Hide(CORNICE, isFrontFace); }
    void DestroyMoldings();

    // --- Choices of the user, for one face ---
    void SetBaseboardMoldingId(MoldingsId id, bool isFrontFace) { SetMoldingId(BASEBOARD, id, isFrontFace); }
    void SetCeilingCorniceMoldingId(MoldingsId id, bool isFrontFace) {
        SetMoldingId(CORNICE, id, isFrontFace);
    }
    // A face without a moulding gets one.
    void SetMaterialInBaseboard(const Material& material, bool isFrontFace) {
        SetMaterial(BASEBOARD, material, isFrontFace);
    }
    void SetMaterialInCeilingCornice(const Material& material, bool isFrontFace) {
        SetMaterial(CORNICE, material, isFrontFace);
    }
    void SetBaseboardAutomaticMaterial(bool isFrontFace);
    void SetCeilingCorniceAutomaticMaterial(bool isFrontFace);
    void RemoveBaseboard(bool isFrontFace) { Remove(BASEBOARD, isFrontFace); }
    void RemoveCeilingCornice(bool isFrontFace) { Remove(CORNICE, isFrontFace); }
    // As a record says that was kept before such a choice.
    void SetBaseboardMoldingDataConfiguration(const MoldingData& newMoldingData, bool isFrontFace,
                                              bool setMaterial) {
        Configure(BASEBOARD, newMoldingData, isFrontFace, setMaterial);
    }
    void SetCeilingCorniceMoldingDataConfiguration(const MoldingData& newMoldingData, bool isFrontFace,
                                                   bool setMaterial) {
        Configure(CORNICE, newMoldingData, isFrontFace, setMaterial);
    }

    // --- Materials from the records ---
    // Without a ceiling's material, cornices keep theirs.
    void GenerateMoldingMaterialsFromDataInActiveFace(const Material& floorMaterial,
                                                      const Material& ceilingMaterial);
    void UpdateMoldingMaterials();  // both faces, after a floor or a ceiling has changed
    void SetMaterialInActiveFaceToBaseboardAutomatic(const Material& floorMaterial);

    // Null when there is none.
    MoldingEntity* GetBaseboard(bool isFrontFace) const;
    MoldingEntity* GetCeilingCornice(bool isFrontFace) const;
    MoldingEntity* GetSelectedBaseboard() const { return GetBaseboard(IsFrontSelected()); }
    MoldingEntity* GetSelectedCeilingCornice() const;
    Materials GetCeilingCornicesMaterials() const;  // of every piece
    Materials GetMoldingMaterials() const;          // those of the baseboards first
    Materials GetMoldingMaterial() const;           // one for each moulding

private:
    enum Kind { BASEBOARD, CORNICE };
    struct End {
        bool isOpen;  // no wall of this room goes on there
        float angle;  // of the corner, in degrees
    };

    const std::shared_ptr<MoldingData>& SharedRecord(Kind kind, bool isFrontFace) const;
    MoldingData& Record(Kind kind, bool isFrontFace) const { return *SharedRecord(kind, isFrontFace); }
    engine::Ref<MoldingEntity>& Slot(Kind kind, bool isFrontFace) {
        return moldings[kind][isFrontFace ? 0 : 1];
    }
    const engine::Ref<MoldingEntity>& Slot(Kind kind, bool isFrontFace) const {
        return moldings[kind][isFrontFace ? 0 : 1];
    }
    bool IsFrontSelected() const;
    bool IsFaceShown(bool isFrontFace) const;
    bool CanHave(Kind kind) const;

    void Generate(Kind kind, bool isFrontFace, bool regenerate);
    void Generate(Kind kind, bool isFrontFace, bool regenerate, const engine::Ref<ILocationBehaviour>& room);
    End LookAtEnd(const ILocationBehaviour& room, bool atStart, bool isFrontFace) const;
    engine::Vector3 Extension(const ILocationBehaviour& room, bool atStart, bool isFrontFace) const;

    void Show(Kind kind, bool isFrontFace);
    void Hide(Kind kind, bool isFrontFace);
    void Destroy(Kind kind, bool isFrontFace);

    void SetMoldingId(Kind kind, MoldingsId moldingId, bool isFrontFace);
    void SetMaterial(Kind kind, const Material& material, bool isFrontFace);
    void Remove(Kind kind, bool isFrontFace);
    void Configure(Kind kind, const MoldingData& newMoldingData, bool isFrontFace, bool setMaterial);

    void ApplyRecord(Kind kind, bool isFrontFace, const Material& surroundings);
    void FollowMaterial(Kind kind, bool isFrontFace, const Material& surroundings);
    void SetWhenReady(Kind kind, bool isFrontFace, const std::string& materialId,
                      std::shared_ptr<MoldingData> paint);

    WallEntity& _wallEntity;
    std::shared_ptr<MoldingEntityData> _entityData;
    std::array<std::array<engine::Ref<MoldingEntity>, 2>, 2> moldings;  // baseboards, cornices; front, back
};

}  // namespace app
