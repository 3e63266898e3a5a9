// What a wall's mouldings are made of, and how the user changes them.
#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/catalogue/data_provider.h"
#include "app/core/utils.h"
#include "app/projects/molding_data.h"
#include "app/rooms/location_behaviour.h"
#include "app/rooms/moldings/wall_moldings.h"
#include "app/scene/shell/molding_entity.h"
#include "app/scene/shell/wall_entity.h"

namespace app {

using engine::Ref;
using Material = WallMoldings::Material;
using Materials = WallMoldings::Materials;

// What the moulding follows: baseboards the floor, cornices the ceiling.
static Material SurroundingsOf(const Ref<ILocationBehaviour>& room, bool isBaseboard) {
    // No room means nothing to follow. FollowMaterial leaves the moulding as it is when it gets
    // this null.
    if (!room) return nullptr;
    return isBaseboard ? room->GetFloorMaterial() : room->GetCeilingMaterial();
}

static void Put(const Ref<MoldingEntity>& molding, const Material& material) {
    // A slot stays empty until Generate fills it, so a missing moulding is normal here.
    if (molding) molding->SetMaterial(material);
}

// --- Materials ---

void WallMoldings::SetWhenReady(Kind kind, bool isFrontFace, const std::string& materialId,
                                std::shared_ptr<MoldingData> paint) {
    // The callback may run after this method has returned. It therefore holds a checked reference
    // to the wall instead of `this`, and looks the slot up on arrival, so a moulding created in
    // the meantime gets the material and one destroyed in the meantime is passed over.
    const auto put = [wall = Ref<WallEntity>(_wallEntity), kind, isFrontFace,
                      paint](const Material& material) {
        if (!wall || !material) return;
        // Paint comes from a record with a chosen material; a baseboard material that belongs to a
        // floor arrives with null and stays unpainted.
        if (paint) paint->material->ApplyPaintOptionsToMaterial(*material);
        Put(wall->GetWallMoldings()->Slot(kind, isFrontFace), material);
    };
    AssetResourceHandler::GetMaterialById(materialId, put);
}

void WallMoldings::FollowMaterial(Kind kind, bool isFrontFace, const Material& surroundings) {
    if (!surroundings) return;
    // Some floors have a baseboard material of their own.
    const auto floor = DataProvider::Instance().allFloorData->Find(Utils::GetMaterialNameId(*surroundings));
    // A floor that isn't in the data, or has no baseboard material there, lends its own material
    // at once. The other branch has to fetch one by id first.
    if (floor && !floor->baseboard_id.empty()) {
        SetWhenReady(kind, isFrontFace, floor->baseboard_id, nullptr);
    } else {
        Put(Slot(kind, isFrontFace), surroundings);
    }
}

void WallMoldings::ApplyRecord(Kind kind, bool isFrontFace, const Material& surroundings) {
    MoldingData& record = Record(kind, isFrontFace);
    // Three cases: no profile needs no material, an automatic record follows the surroundings, and
    // any other takes its recorded material.
    if (record.moldingId == MoldingsId::none) return;
    if (record.automaticMaterial) return FollowMaterial(kind, isFrontFace, surroundings);
    const engine::Text& chosen = record.GetMaterialId();
    // An empty id falls back to the default baseboard material, for cornices too. The clone fixes
    // the paint as it is now, so edits to the record before the material arrives don't leak into
    // this request.
    SetWhenReady(kind, isFrontFace,
                 chosen.empty() ? InstalledDefaultMaterials()->baseboardMaterialId : chosen,
                 record.DeepClone());
}

void WallMoldings::GenerateMoldingMaterialsFromDataInActiveFace(const Material& floorMaterial,
                                                                const Material& ceilingMaterial) {
    const bool isFront = _wallEntity.IsFrontFaceActive();
    Material floor = floorMaterial;
    // The back face counts only when it is active and has a room. If that room isn't the wall's
    // own, the front must have a room as well. The floor is then taken from the room behind, while
    // the ceiling material stays the one passed in.
    if (!isFront) {
        const auto behind = _wallEntity.GetBackFaceRoom();
        if (!_wallEntity.IsBackFaceActive() || !behind ||
            (behind != _wallEntity.GetLocationBehaviour() && !_wallEntity.GetFrontFaceRoom())) {
            return;
        }
        floor = behind->GetFloorMaterial();
    }
    for (const Kind kind : {BASEBOARD, CORNICE}) {
        // Only an empty slot is filled; a moulding that is already laid just gets its material
        // below.
        if (!Slot(kind, isFront)) Generate(kind, isFront, false);
        const Material& surroundings = kind == BASEBOARD ? floor : ceilingMaterial;
        // A null floor or ceiling leaves that moulding's material untouched, even if the record
        // names a chosen one.
        if (surroundings) ApplyRecord(kind, isFront, surroundings);
    }
}

void WallMoldings::UpdateMoldingMaterials() {
    for (const bool isFrontFace : {true, false}) {
        const auto room = _wallEntity.GetRoomAdjacent(isFrontFace);
        if (!room) continue;
        // The method below works on the active face, so each face with a room is activated in
        // turn. The earlier selection isn't restored: with rooms on both sides, the back face is
        // the last one activated.
        isFrontFace ? _wallEntity.SetFrontFaceActive() : _wallEntity.SetBackFaceActive();
        GenerateMoldingMaterialsFromDataInActiveFace(room->GetFloorMaterial(), room->GetCeilingMaterial());
    }
}

void WallMoldings::SetMaterialInActiveFaceToBaseboardAutomatic(const Material& floorMaterial) {
    const bool isFront = _wallEntity.IsFrontFaceActive();
    if (!isFront && !(_wallEntity.IsBackFaceActive() && _wallEntity.GetBackFaceRoom())) return;
    MoldingData& record = Record(BASEBOARD, isFront);
    // A baseboard with a material of the user's choice, or with no profile, doesn't follow a new
    // floor.
    if (!record.automaticMaterial || record.moldingId == MoldingsId::none) return;
    // The floor material must not be null here. Its own id is recorded even when FollowMaterial
    // then puts on the separate baseboard material of that floor.
    record.idMaterial = Utils::GetMaterialNameId(*floorMaterial);
    FollowMaterial(BASEBOARD, isFront, floorMaterial);
}

MoldingEntity* WallMoldings::GetSelectedCeilingCornice() const {
    if (_wallEntity.IsFrontFaceActive()) return GetCeilingCornice(true);
    return _wallEntity.IsBackFaceActive() && _wallEntity.GetBackFaceRoom() ? GetCeilingCornice(false)
                                                                           : nullptr;
}

static void AddMaterials(Materials& list, const MoldingEntity* molding) {
    if (!molding) return;
    const Materials materials = molding->GetMaterials();
    list.insert(list.end(), materials.begin(), materials.end());
}

Materials WallMoldings::GetCeilingCornicesMaterials() const {
    Materials materials;
    for (const bool isFrontFace : {true, false}) AddMaterials(materials, GetCeilingCornice(isFrontFace));
    return materials;
}

// Baseboards come before cornices, and front before back within each. Missing mouldings leave no
// gap, so a position in the list doesn't tell which moulding it belongs to.
Materials WallMoldings::GetMoldingMaterials() const {
    Materials materials;
    for (const bool isFrontFace : {true, false}) AddMaterials(materials, GetBaseboard(isFrontFace));
    for (const Material& material : GetCeilingCornicesMaterials()) materials.push_back(material);
    return materials;
}

Materials WallMoldings::GetMoldingMaterial() const {
    Materials materials;
    for (const Kind kind : {BASEBOARD, CORNICE}) {
        for (const bool isFrontFace : {true, false}) {
            const auto& molding = Slot(kind, isFrontFace);
            if (!molding || molding->GetSections().empty()) continue;
            const auto& piece = molding->GetSections()[0].moldingObject;
            // One material per moulding. On a face that isn't shown it is listed regardless; on a
            // shown face only if the first piece is active, so a front baseboard whose first piece
            // is switched off is left out.
            if (!IsFaceShown(isFrontFace) || (piece && piece->IsActive()))
                materials.push_back(molding->GetMaterial());
        }
    }
    return materials;
}

// --- Choices ---

static MoldingsId UsualProfile(bool isBaseboard) {
    // Needed when a material is chosen for a moulding whose profile is none, as cornices have by
    // default: without a profile Generate would only hide it.
    return isBaseboard ? MoldingsId::baseboardBisel : MoldingsId::ceilingCorniceCurve;
}

void WallMoldings::SetMoldingId(Kind kind, MoldingsId moldingId, bool isFrontFace) {
    MoldingData& record = Record(kind, isFrontFace);
    if (!CanHave(kind) || record.moldingId == moldingId) return;
    record.moldingId = moldingId;
    // Must be read before Generate, which fills the slot. Only a new moulding takes the
    // surroundings' material; one that changes its profile isn't given another here.
    const bool isNew = !Slot(kind, isFrontFace);
    Generate(kind, isFrontFace, true);
    if (isNew) {
        Put(Slot(kind, isFrontFace),
            SurroundingsOf(_wallEntity.GetRoomAdjacent(isFrontFace), kind == BASEBOARD));
    }
}

void WallMoldings::SetMaterial(Kind kind, const Material& material, bool isFrontFace) {
    if (!CanHave(kind)) return;
    MoldingData& record = Record(kind, isFrontFace);
    record.material->SetData(*material);
    // From now on a change of floor passes this moulding by.
    record.automaticMaterial = false;
    if (record.moldingId == MoldingsId::none) {
        record.moldingId = UsualProfile(kind == BASEBOARD);
        Generate(kind, isFrontFace, false);
    }
    Put(Slot(kind, isFrontFace), material);
}

void WallMoldings::SetBaseboardAutomaticMaterial(bool isFrontFace) {
    const auto room = _wallEntity.GetRoomAdjacent(isFrontFace);
    if (_wallEntity.GetIsHideWall() || !room) return;
    MoldingData& record = Record(BASEBOARD, isFrontFace);
    record.automaticMaterial = true;
    if (record.moldingId == MoldingsId::none) record.moldingId = UsualProfile(true);
    // The face doubles as the regenerate flag: the front is laid anew, the back isn't forced to
    // be.
    Generate(BASEBOARD, isFrontFace, isFrontFace);
    FollowMaterial(BASEBOARD, isFrontFace, room->GetFloorMaterial());
}

void WallMoldings::SetCeilingCorniceAutomaticMaterial(bool isFrontFace) {
    const auto& room = _wallEntity.GetLocationBehaviour();
    if (!room || !CanHave(CORNICE)) return;
    MoldingData& record = Record(CORNICE, isFrontFace);
    record.automaticMaterial = true;
    if (record.moldingId == MoldingsId::none) record.moldingId = UsualProfile(false);
    Generate(CORNICE, isFrontFace, isFrontFace);
    // Put on directly, without FollowMaterial's look into the floor data.
    Put(Slot(CORNICE, isFrontFace), room->GetCeilingMaterial());
}

// One that comes back: a baseboard has the floor's material of this moment, a cornice follows the ceiling.
void WallMoldings::Remove(Kind kind, bool isFrontFace) {
    MoldingData& record = Record(kind, isFrontFace);
    record.moldingId = MoldingsId::none;
    record.automaticMaterial = kind == CORNICE;
    Put(Slot(kind, isFrontFace), SurroundingsOf(_wallEntity.GetLocationBehaviour(), kind == BASEBOARD));
    // With the profile none this ends in Hide, so the entity stays in its slot. When SetMoldingId
    // later picks a profile, it finds the slot filled, treats the moulding as not new and leaves
    // the material put on above.
    Generate(kind, isFrontFace, false);
}

void WallMoldings::Configure(Kind kind, const MoldingData& newMoldingData, bool isFrontFace,
                             bool setMaterial) {
    MoldingData& record = Record(kind, isFrontFace);
    // Compared before the copy overwrites the old id. Going from baseboardBisel to baseboardBisel
    // gives false, so the pieces aren't forced to be laid again.
    const bool isOtherProfile = record.moldingId != newMoldingData.moldingId;
    record.CopyMoldingData(&newMoldingData);
    Generate(kind, isFrontFace, isOtherProfile);
    // Without this the new record is in force but the material isn't touched.
    if (setMaterial) {
        ApplyRecord(kind, isFrontFace,
                    SurroundingsOf(_wallEntity.GetRoomAdjacent(isFrontFace), kind == BASEBOARD));
    }
}

}  // namespace app
