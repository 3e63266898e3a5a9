// The baseboards and ceiling cornices of a wall, one of each for either face.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "app/home/moldings/moldings_id.h"
#include "engine/graphics/material.h"
#include "engine/object/object.h"

namespace app {

class ILocationBehaviour;
class Location;
class MoldingEntity;
class WallEntity;
class WallObjectEntity;
struct MoldingData;
struct MoldingEntityData;
struct RenderMaterial;

enum class MoldingKind { Baseboard, CeilingCornice };

// A face has a moulding when its record names a profile and a room lies before it. It shows while the face
// does; cornices need a ceiling, too. Automatic materials follow the room's floor or ceiling.
class WallMoldings {
public:
    using Material = engine::Shared<engine::Material>;

    struct Place {
        MoldingKind kind;
        bool isFrontFace;
    };
    static constexpr std::array<Place, 4> ALL = {{{MoldingKind::Baseboard, true},
                                                  {MoldingKind::Baseboard, false},
                                                  {MoldingKind::CeilingCornice, true},
                                                  {MoldingKind::CeilingCornice, false}}};

    explicit WallMoldings(WallEntity& wall);

    MoldingEntity* GetMolding(Place place) const;  // null when there is none
    MoldingData& GetMoldingData(Place place) const { return *Record(place); }
    // The wall stores the very records that change here.
    const std::shared_ptr<MoldingEntityData>& GetEntityData() const { return _entityData; }
    void GenerateAllWallMoldingsData(const std::shared_ptr<MoldingEntityData>& data);  // completes them

    // --- Laying them, after the wall or its surroundings have changed ---
    // To regenerate makes the pieces anew, as another profile needs.
    void Generate(Place place, bool regenerate);
    void GenerateAllWallMoldings();
    void UpdateSelectedWallMoldings();  // of the active face
    void UpdateAdjacentMoldings();      // of the walls before and behind
    // Around an object that has come, gone or moved: doors interrupt both baseboards, wardrobes one.
    void UpdateBaseboards(const WallObjectEntity& wallObject);

    // --- Visibility ---
    void ShowMoldings();  // where they can be seen
    void ShowCeilingCornices();
    void HideMoldings();
    void DestroyMoldings();

    // --- Choices of the user ---
    void SetMoldingId(Place place, MoldingsId id);
    void SetMaterial(Place place, const Material& material);  // a face without a moulding gets one
    void SetAutomaticMaterial(Place place);
    void Remove(Place place);
    // As a record says that was kept before such a choice.
    void SetMoldingDataConfiguration(Place place, const MoldingData& newMoldingData, bool setMaterial);

    // --- Materials from the records ---
    // Without a ceiling's material, cornices keep theirs.
    void GenerateMoldingMaterialsFromDataInActiveFace(const Material& floorMaterial,
                                                      const Material& ceilingMaterial);
    void UpdateMoldingMaterials();  // both faces, after a floor has changed
    void UpdateCorniceMaterials();  // likewise, after a ceiling has
    // One of these, for all walls that are seen in the room.
    static void UpdateIn(Location& room, void (WallMoldings::*update)());
    void SetMaterialInActiveFaceToBaseboardAutomatic(const Material& floorMaterial);
    std::vector<Material> GetMoldingMaterial() const;  // one for each moulding
    // For renders: what it will be made of, also while that is on its way to this device. Null without a
    // floor or ceiling to follow: it stays as it is.
    std::shared_ptr<RenderMaterial> GetRenderMaterial(Place place) const;

private:
    struct End {
        bool isOpen;  // no wall of this room goes on there
        float angle;  // of the corner, in degrees
    };

    static size_t IndexOf(Place place);
    const std::shared_ptr<MoldingData>& Record(Place place) const;
    const engine::Ref<MoldingEntity>& Molding(Place place) const { return moldings[IndexOf(place)]; }
    bool IsFaceShown(bool isFrontFace) const;
    bool CanHave(MoldingKind kind) const;
    bool IsVisible(Place place) const;

    void Generate(Place place, bool regenerate, const engine::Ref<ILocationBehaviour>& room);
    End LookAtEnd(const ILocationBehaviour& room, bool atStart, bool isFrontFace) const;
    engine::Vector3 Extension(const ILocationBehaviour& room, bool atStart, bool isFrontFace) const;
    void Show(Place place);
    void Hide(Place place);
    void Destroy(Place place);

    void Put(Place place, const Material& material);
    void ApplyRecord(Place place, const Material& surroundings);
    void ApplyRecord(Place place, const engine::Ref<ILocationBehaviour>& room);  // that it is seen from
    void FollowMaterial(Place place, const Material& surroundings);
    void SetWhenReady(Place place, const std::string& materialId, std::shared_ptr<MoldingData> paint);

    WallEntity& _wallEntity;
    std::shared_ptr<MoldingEntityData> _entityData;
    std::array<engine::Ref<MoldingEntity>, 4> moldings;       // in the order of ALL
    std::array<engine::Ref<ILocationBehaviour>, 4> seenFrom;  // when they were laid last
    std::array<std::shared_ptr<char>, 4> awaited;  // go when the material on its way isn't wanted any more
};

}  // namespace app
