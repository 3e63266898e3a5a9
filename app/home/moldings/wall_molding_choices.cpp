// What a wall's mouldings are made of, and how the user changes them.
#include <utility>

#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/catalogue/data_provider.h"
#include "app/core/utils.h"
#include "app/home/moldings/wall_moldings.h"
#include "app/home/records/molding_data.h"
#include "app/home/render_nodes/render_material.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/shell/ceiling_entity.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/molding_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_faces.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/world_manager.h"

namespace app {

using engine::Ref;
using Material = WallMoldings::Material;

// What the moulding follows: baseboards the floor, cornices the ceiling.
static Material SurroundingsOf(const Ref<ILocationBehaviour>& room, MoldingKind kind) {
    // Without a room the answer is null, on which FollowMaterial does nothing, so the moulding
    // keeps the material it has.
    if (!room) return nullptr;
    return kind == MoldingKind::Baseboard ? room->GetFloorMaterial() : room->GetCeilingMaterial();
}

// --- Materials ---

void WallMoldings::Put(Place place, const Material& material) {
    // Dropping the token cancels a material still being loaded for this place. Otherwise one that
    // was asked for earlier could arrive late and replace the one put here.
    awaited[IndexOf(place)] = nullptr;
    if (Molding(place)) Molding(place)->SetMaterial(material);
}

void WallMoldings::SetWhenReady(Place place, const std::string& materialId,
                                std::shared_ptr<MoldingData> paint) {
    // The new token replaces the last one, whose weak pointer then expires, so only the latest
    // request for a place takes effect: if A is asked for and then B, A is ignored even when it
    // arrives after B.
    const auto wanted = awaited[IndexOf(place)] = std::make_shared<char>();
    const auto put = [wall = Ref<WallEntity>(_wallEntity), place, paint,
                      wanted = std::weak_ptr(wanted)](const Material& material) {
        // The answer may come after the wall is gone or another material was wanted. A load that
        // brings nothing leaves the moulding as it was.
        if (!wall || wanted.expired() || !material) return;
        if (paint) paint->material->ApplyPaintOptionsToMaterial(*material);
        wall->GetWallMoldings()->Put(place, material);
    };
    AssetResourceHandler::GetMaterialById(materialId, put);
}

// Some floors have a baseboard material of their own.
static engine::OptionalText OwnBaseboardOf(const std::string& floorMaterialId) {
    // Empty when the id is not that of a floor, or when the floor names no baseboard material.
    const auto floor = DataProvider::Instance().allFloorData->Find(floorMaterialId);
    return floor ? floor->baseboard_id : engine::OptionalText();
}

// A material at hand is put at once, while a floor's own baseboard material has to be loaded
// first. The kind is not asked, so a cornice below a ceiling that wears such a floor material
// takes the baseboard material, too.
void WallMoldings::FollowMaterial(Place place, const Material& surroundings) {
    if (!surroundings) return;
    const engine::OptionalText own = OwnBaseboardOf(Utils::GetMaterialNameId(*surroundings));
    if (!own.empty()) {
        SetWhenReady(place, own, nullptr);
    } else {
        Put(place, surroundings);
    }
}

static engine::OptionalText ChosenMaterialOf(MoldingData& record) {
    const engine::OptionalText& chosen = record.GetMaterialId();
    // The default baseboard material also serves cornices for which none was chosen.
    return chosen.empty() ? InstalledDefaultMaterials()->baseboardMaterialId : chosen;
}

void WallMoldings::ApplyRecord(Place place, const Material& surroundings) {
    MoldingData& record = GetMoldingData(place);
    if (record.moldingId == MoldingsId::none) return;
    if (record.automaticMaterial) return FollowMaterial(place, surroundings);
    // The paint is applied when the material arrives, so it is taken from a copy that later
    // changes to the record do not reach.
    SetWhenReady(place, ChosenMaterialOf(record), record.DeepClone());
}

void WallMoldings::ApplyRecord(Place place, const Ref<ILocationBehaviour>& room) {
    ApplyRecord(place, SurroundingsOf(room, place.kind));
}

// Works on one face only: the front if it is active, or else the back. UpdateMoldingMaterials
// calls it for each in turn.
void WallMoldings::GenerateMoldingMaterialsFromDataInActiveFace(const Material& floorMaterial,
                                                                const Material& ceilingMaterial) {
    const WallFaces& faces = _wallEntity.GetWallFaces();
    const bool isFront = faces.IsFrontFaceActive();
    Material floor = floorMaterial;
    if (!isFront) {
        const auto behind = faces.GetBackFaceRoom();
        // The back is done only when it is active and has a room, which must be the wall's own
        // unless the front has a room as well.
        if (!faces.IsBackFaceActive() || !behind ||
            (behind != _wallEntity.GetLocationBehaviour() && !faces.GetFrontFaceRoom())) {
            return;
        }
        // The floor handed in gives way to that of the room behind; the ceiling handed in is used
        // for either face.
        floor = behind->GetFloorMaterial();
    }
    for (const MoldingKind kind : {MoldingKind::Baseboard, MoldingKind::CeilingCornice}) {
        const Place place{kind, isFront};
        // Put changes only a moulding that exists, so a missing one is laid first. Generate gives
        // a new one the material of its record, and the call below then replaces it with one based
        // on the surroundings handed in.
        if (!Molding(place)) Generate(place, false);
        const Material& surroundings = kind == MoldingKind::Baseboard ? floor : ceilingMaterial;
        if (surroundings) ApplyRecord(place, surroundings);
    }
}

void WallMoldings::UpdateMoldingMaterials() {
    WallFaces& faces = _wallEntity.GetWallFaces();
    for (const bool isFrontFace : {true, false}) {
        const auto room = faces.GetRoomAdjacent(isFrontFace);
        if (!room) continue;
        // The method below reads which face is active, so each face is made active before its
        // turn. The last one with a room stays active afterwards.
        isFrontFace ? faces.SetFrontFaceActive() : faces.SetBackFaceActive();
        GenerateMoldingMaterialsFromDataInActiveFace(room->GetFloorMaterial(), room->GetCeilingMaterial());
    }
}

void WallMoldings::UpdateCorniceMaterials() {
    for (const bool isFrontFace : {true, false}) {
        const Place cornice{MoldingKind::CeilingCornice, isFrontFace};
        // Cornices with a chosen material do not depend on the ceiling and are left alone.
        if (!Molding(cornice) || !GetMoldingData(cornice).automaticMaterial) continue;
        const auto room = _wallEntity.GetWallFaces().GetRoomAdjacent(isFrontFace);
        FollowMaterial(cornice, SurroundingsOf(room, cornice.kind));
    }
}

// Runs one of the updates without arguments, such as UpdateCorniceMaterials, on the walls of all
// nested locations; walls without mouldings are passed over.
void WallMoldings::UpdateIn(Location& room, void (WallMoldings::*update)()) {
    for (const auto& location : WorldManager::Instance()->hierarchyIterator->GetNestedLocations(room)) {
        for (const auto& wall : location->GetLocationBehaviour()->GetWallList()) {
            if (auto* moldings = wall->GetWallMoldings()) (moldings->*update)();
        }
    }
}

void WallMoldings::SetMaterialInActiveFaceToBaseboardAutomatic(const Material& floorMaterial) {
    const WallFaces& faces = _wallEntity.GetWallFaces();
    const bool isFront = faces.IsFrontFaceActive();
    if (!isFront && !(faces.IsBackFaceActive() && faces.GetBackFaceRoom())) return;
    const Place baseboard{MoldingKind::Baseboard, isFront};
    MoldingData& record = GetMoldingData(baseboard);
    if (!record.automaticMaterial || record.moldingId == MoldingsId::none) return;
    // The record keeps the id of the floor itself, even where FollowMaterial lays the floor's own
    // baseboard material. The floor material must not be null here.
    record.idMaterial = Utils::GetMaterialNameId(*floorMaterial);
    FollowMaterial(baseboard, floorMaterial);
}

std::vector<Material> WallMoldings::GetMoldingMaterial() const {
    std::vector<Material> materials;
    for (const Place place : ALL) {
        const auto& molding = Molding(place);
        if (!molding || molding->GetSections().empty()) continue;
        const auto& piece = molding->GetSections()[0].moldingObject;
        // The first piece stands for the whole moulding. On a face that is shown, the moulding
        // counts only if that piece is active; on a face that is not shown, it counts in any case.
        if (!IsFaceShown(place.isFrontFace) || (piece && piece->IsActive()))
            materials.push_back(molding->GetMaterial());
    }
    return materials;
}

// Finds by way of records what FollowMaterial and ApplyRecord show in the scene, so the choice
// between chosen, floor's own and surrounding material must stay the same in both. Null means that
// an automatic moulding has no room, or a cornice no ceiling, to follow.
std::shared_ptr<RenderMaterial> WallMoldings::GetRenderMaterial(Place place) const {
    MoldingData& record = GetMoldingData(place);
    if (!record.automaticMaterial) return RenderMaterial::Of(*record.material, ChosenMaterialOf(record));
    const auto room = _wallEntity.GetWallFaces().GetRoomAdjacent(place.isFrontFace);
    const bool isBaseboard = place.kind == MoldingKind::Baseboard;
    if (!room || (!isBaseboard && !room->GetLocation().GetCeiling())) return nullptr;
    const auto surroundings = isBaseboard ? room->GetLocation().GetFloor().GetRenderMaterial()
                                          : room->GetLocation().GetCeiling()->GetRenderMaterial();
    const engine::OptionalText own = OwnBaseboardOf(surroundings->materialId);
    return own.empty() ? surroundings : RenderMaterial::Of(*MaterialData::MakeChosen(own), {});
}

// --- Choices ---

static MoldingsId UsualProfile(MoldingKind kind) {
    return kind == MoldingKind::Baseboard ? MoldingsId::baseboardBisel : MoldingsId::ceilingCorniceCurve;
}

void WallMoldings::SetMoldingId(Place place, MoldingsId moldingId) {
    MoldingData& record = GetMoldingData(place);
    if (!CanHave(place.kind) || record.moldingId == moldingId) return;
    // The record changes first because Generate reads the profile from it. A moulding that only
    // changes its profile keeps its material. One that comes back from `none` needs a new one:
    // after Remove, a baseboard is no longer automatic, so it takes the present floor material
    // into its record and does not follow later changes.
    const MoldingsId before = std::exchange(record.moldingId, moldingId);
    Generate(place, true);
    if (before != MoldingsId::none) return;
    const auto room = _wallEntity.GetWallFaces().GetRoomAdjacent(place.isFrontFace);
    const Material surroundings = SurroundingsOf(room, place.kind);
    if (record.automaticMaterial) return FollowMaterial(place, surroundings);
    // A baseboard that was removed has the floor's material of this moment.
    if (surroundings) record.SetMaterial(*surroundings);
    Put(place, surroundings);
}

void WallMoldings::SetMaterial(Place place, const Material& material) {
    if (!CanHave(place.kind)) return;
    MoldingData& record = GetMoldingData(place);
    // The material must not be null. Choosing one for a moulding that was removed also brings the
    // moulding back, with the usual profile.
    record.SetMaterial(*material);
    record.automaticMaterial = false;
    if (record.moldingId == MoldingsId::none) {
        record.moldingId = UsualProfile(place.kind);
        Generate(place, true);
    }
    // This must come after Generate, which for a new moulding starts loading the chosen material;
    // Put cancels that and uses the one at hand.
    Put(place, material);
}

// Baseboards follow the floor before them, cornices the ceiling of the wall's own room.
void WallMoldings::SetAutomaticMaterial(Place place) {
    const bool isBaseboard = place.kind == MoldingKind::Baseboard;
    const auto room = isBaseboard ? _wallEntity.GetWallFaces().GetRoomAdjacent(place.isFrontFace)
                                  : _wallEntity.GetLocationBehaviour();
    const bool isHidden = isBaseboard && _wallEntity.GetWallVisibility().GetIsHideWall();
    // A hidden wall refuses an automatic baseboard but not a cornice.
    if (!room || isHidden || !CanHave(place.kind)) return;
    MoldingData& record = GetMoldingData(place);
    record.automaticMaterial = true;
    const bool isNew = record.moldingId == MoldingsId::none;
    if (isNew) record.moldingId = UsualProfile(place.kind);
    Generate(place, isNew);
    // The baseboard may end up with the floor's own baseboard material, whereas the cornice takes
    // the ceiling's as it is.
    isBaseboard ? FollowMaterial(place, room->GetFloorMaterial()) : Put(place, room->GetCeilingMaterial());
}

// A cornice that comes back follows the ceiling, a baseboard no floor.
void WallMoldings::Remove(Place place) {
    MoldingData& record = GetMoldingData(place);
    record.moldingId = MoldingsId::none;
    record.automaticMaterial = place.kind == MoldingKind::CeilingCornice;
    // With the profile `none`, Generate only hides the moulding. The entity stays in its slot and
    // is used again if the moulding comes back.
    Generate(place, false);
}

void WallMoldings::SetMoldingDataConfiguration(Place place, const MoldingData& newMoldingData,
                                               bool setMaterial) {
    MoldingData& record = GetMoldingData(place);
    // Must be compared before the copy, which overwrites the old profile. Without setMaterial the
    // material stays, unless Generate finds the moulding new or its room changed.
    const bool isOtherProfile = record.moldingId != newMoldingData.moldingId;
    record.CopyMoldingData(&newMoldingData);
    Generate(place, isOtherProfile);
    if (setMaterial) ApplyRecord(place, _wallEntity.GetWallFaces().GetRoomAdjacent(place.isFrontFace));
}

}  // namespace app
