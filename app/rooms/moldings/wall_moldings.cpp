/*
 * Lays the baseboards and cornices of a wall, one slot for each kind and face, and shows, hides or
 * destroys them. A record per slot names the profile, and the records must be set before anything
 * is generated. Generate does the main work: it hides a moulding that shouldn't be there, or else
 * finds how far both ends reach at the corners, creates the entity if its slot is empty, lays the
 * pieces and links it to the wall. The update methods choose which slots go through it.
 */
#include "app/rooms/moldings/wall_moldings.h"

#include <optional>

#include "app/editing/wall_build_mode.h"
#include "app/projects/molding_data.h"
#include "app/rooms/joining/wall_merged_entity_component.h"
#include "app/rooms/location_behaviour.h"
#include "app/rooms/wall_type_controller.h"
#include "app/scene/objects/wall_object_entity.h"
#include "app/scene/shell/molding_entity.h"
#include "app/scene/shell/vertex_entity.h"
#include "app/scene/shell/wall_entity.h"
#include "engine/graphics/camera.h"

namespace app {

using engine::Ref;
using engine::Vector3;

static constexpr float WIDTH_OFFSET = 0.01f;        // more at open right angles, in metres
static constexpr float RIGHT_ANGLE_TOLERANCE = 10;  // degrees
static constexpr float STRAIGHT_TOLERANCE = 0.1f;   // degrees
static constexpr float OFF_BACK_FACE = 0.002f;      // metres

// Indexed by Kind, then 0 for front and 1 for back, so the rows must keep the order of the enum.
static constexpr const char* NAMES[2][2] = {{"BaseboardFrontFace_", "BaseboardBackFace_"},
                                            {"CeilingCorniceFrontFace_", "CeilingCorniceBackFace_"}};

// --- The records ---

const std::shared_ptr<MoldingData>& WallMoldings::SharedRecord(Kind kind, bool isFrontFace) const {
    const MoldingEntityData& data = *_entityData;
    if (kind == BASEBOARD) return isFrontFace ? data.frontFaceBaseboard : data.backFaceBaseboard;
    return isFrontFace ? data.frontCeilingCornice : data.backCeilingCornice;
}

void WallMoldings::SetDefaultMoldingData() {
    // In an empty set all four records are missing, so the wall gets baseboards on both faces and
    // no cornices.
    GenerateAllWallMoldingsData(std::make_shared<MoldingEntityData>());
}

void WallMoldings::GenerateAllWallMoldingsData(const std::shared_ptr<MoldingEntityData>& data) {
    // Shared, not copied: records filled in below appear in the caller's object too.
    _entityData = data;
    const auto complete = [](std::shared_ptr<MoldingData>& record, MoldingsId usual) {
        // A record that exists keeps its profile, including none.
        if (!record) record = MoldingData::Make(usual, true);
        record->InitializeMaterial();
    };
    complete(data->frontFaceBaseboard, MoldingsId::baseboardBisel);
    complete(data->backFaceBaseboard, MoldingsId::baseboardBisel);
    complete(data->frontCeilingCornice, MoldingsId::none);
    complete(data->backCeilingCornice, MoldingsId::none);
}

bool WallMoldings::IsFrontSelected() const {
    return _wallEntity.activeFace == 0;
}

bool WallMoldings::IsFaceShown(bool isFrontFace) const {
    return isFrontFace ? _wallEntity.CheckFrontFaceActive() : _wallEntity.CheckBackFaceActive();
}

bool WallMoldings::CanHave(Kind kind) const {
    return kind == BASEBOARD || WallTypeController::HasWallTypeCeilingMoldings(_wallEntity);
}

// --- Laying them ---

// From one direction to another, in (-180, 180]; positive when the second points to the left of the first.
static float CornerAngle(Vector3 from, Vector3 to) {
    const float angle = Vector3::Angle(from, to);
    // Angle has no sign, so the cross product supplies it. From (1,0,0) to (0,0,1) it is -1 and 90
    // becomes -90; the other way round it stays 90. Exactly opposite directions give 0 and so
    // +180.
    return from.z * to.x - from.x * to.z < 0 ? -angle : angle;
}

WallMoldings::End WallMoldings::LookAtEnd(const ILocationBehaviour& room, bool atStart,
                                          bool isFrontFace) const {
    float angle = 0;
    // Nothing when no visible wall of that room goes on there.
    const auto isOpen = [&](const WallEntity& wall, const ILocationBehaviour& its) -> std::optional<bool> {
        WallEntity* neighbour = its.GetFollowingWall(atStart ? *wall.m_startVertex : *wall.m_endVertex, wall);
        if (!neighbour || neighbour->GetIsHideWall()) return std::nullopt;
        const Vector3 way = wall.GetWallDirection(), other = neighbour->GetWallDirection();
        // Both directions are turned to point away from the shared corner, which relies on the
        // walls running the same way round the room.
        angle = atStart ? CornerAngle(way, -other) : CornerAngle(other, -way);
        // For a wall along (1,0,0) followed by one along (0,0,1) the angle is -90: the front is
        // open and the back closed. With (0,0,-1) it is 90 and the reverse holds. The tolerance
        // keeps a nearly straight joint, say -179.95, from counting as open on the front.
        return isFrontFace ? angle < 0 && angle > -180 + STRAIGHT_TOLERANCE : angle >= 0;
    };
    if (const auto own = isOpen(_wallEntity, room)) return {*own, angle};
    // Asked only when the own room has no visible neighbour here. A closed corner at a merged wall
    // settles it; an open one doesn't end the search, because a later peer may still close the
    // corner.
    for (const auto& peer : WallMergedEntityComponent::GetMergedWalls(_wallEntity)) {
        const auto theirs = isOpen(*peer, *peer->GetLocationBehaviour());
        if (theirs && !*theirs) return {false, angle};
    }
    // Nothing closes this end, so it is open. The angle is the last one measured, or 0 if no
    // neighbour was found.
    return {true, angle};
}

Vector3 WallMoldings::Extension(const ILocationBehaviour& room, bool atStart, bool isFrontFace) const {
    const End end = LookAtEnd(room, atStart, isFrontFace);
    if (!end.isOpen) return {};
    // With a halfWidth of 0.1, an angle of -93 is 3 degrees off and gives 0.11, while -60 gives
    // 0.1. At the start the length is negative, so that both ends reach outwards.
    const bool isRightAngle = std::fabs(std::fabs(end.angle) - 90) < RIGHT_ANGLE_TOLERANCE;
    const float length = _wallEntity.halfWidth + (isRightAngle ? WIDTH_OFFSET : 0);
    return _wallEntity.GetWallDirection() * (atStart ? -length : length);
}

void WallMoldings::Generate(Kind kind, bool isFrontFace, bool regenerate) {
    Generate(kind, isFrontFace, regenerate, _wallEntity.GetRoomAdjacent(isFrontFace));
}

static void FadeForTopView(const MoldingEntity& cornice) {
    const auto* camera = engine::Camera::Main();
    // A cornice created while the camera is above the build height starts fully transparent.
    // Without a main camera it stays as it is.
    if (!camera || camera->Pose().Position().y <= WallBuildMode::buildHeight) return;
    for (const auto& material : cornice.GetMaterials()) {
        material->SetBlendMode(engine::BlendMode::Fade);
        material->SetColor(material->GetColor().WithAlpha(0));
    }
}

void WallMoldings::Generate(Kind kind, bool isFrontFace, bool regenerate,
                            const Ref<ILocationBehaviour>& room) {
    // Hiding keeps the entity in its slot for a later call.
    if (Record(kind, isFrontFace).moldingId == MoldingsId::none || !CanHave(kind) || !room) {
        return Hide(kind, isFrontFace);
    }
    Vector3 base{0, -WallBuildMode::GetVertexHeight(), 0};
    // One wall thickness below the full height: with a height of 2.5 and a halfWidth of 0.1, the
    // cornice lies 2.3 above the baseboard's level.
    if (kind == CORNICE) base.y += _wallEntity.height - 2 * _wallEntity.halfWidth;
    MoldingEntity::Layout layout;
    // The back face is laid from the wall's end to its start. That is why the offsets below swap
    // too: on the back, the layout's start gets the extension of the wall's end.
    layout.startVertex = isFrontFace;
    layout.createSections = kind == BASEBOARD;
    layout.startPositionOffset = base + Extension(*room, isFrontFace, isFrontFace);
    layout.endPositionOffset = base + Extension(*room, !isFrontFace, isFrontFace);

    // Remembered because the slot is filled next, and only a newly made cornice is faded.
    const bool isNew = !Slot(kind, isFrontFace);
    if (isNew) Slot(kind, isFrontFace) = MoldingEntity::InstantiateMoldingEntity(_wallEntity);
    MoldingEntity& molding = *Slot(kind, isFrontFace);
    molding.SetData(SharedRecord(kind, isFrontFace));
    // Pieces are laid in the world and then moved off the face with the moulding.
    Vector3 place = molding.Pose().LocalPosition();
    if (kind == BASEBOARD && !isFrontFace) {
        const Vector3 normal = _wallEntity.GetWallNormal();
        // copysign gives 1 or -1 even for a zero, so a normal of (0,0,-1) leads to (0.002, 0.002,
        // -0.002). The place is set, not added to, so repeated calls don't push the baseboard
        // further out.
        place = Vector3{std::copysign(1.0f, normal.x), 1, std::copysign(1.0f, normal.z)} * OFF_BACK_FACE;
    }
    // If the old offset were still in place, setting it again below would move nothing and the new
    // pieces would stay on the face.
    molding.Pose().SetLocalPosition({});
    molding.CreateMoldingEntity(layout, regenerate);
    molding.Pose().SetLocalPosition(place);
    if (isNew && kind == CORNICE) FadeForTopView(molding);

    molding.SetName(NAMES[kind][isFrontFace ? 0 : 1] + _wallEntity.Owner().name);
    kind == BASEBOARD ? _wallEntity.CreateBaseboardNode(molding) : _wallEntity.CreateCeilingNode(molding);
    // Laid first and then taken away, so the slot is filled when the face is shown later.
    if (!IsFaceShown(isFrontFace)) molding.RemoveMoldingEntity();
}

void WallMoldings::GenerateAllWallMoldings() {
    const auto front = _wallEntity.GetFrontFaceRoom(), back = _wallEntity.GetBackFaceRoom();
    for (const Kind kind : {BASEBOARD, CORNICE}) {
        Generate(kind, true, false, front);
        Generate(kind, false, false, back);
    }
}

void WallMoldings::UpdateSelectedWallMoldings() {
    const bool isFront = IsFrontSelected();
    if (!isFront && !_wallEntity.IsBackFaceActive() &&
        !(_wallEntity.GetFrontFaceRoom() && _wallEntity.GetBackFaceRoom()))
        return;
    for (const Kind kind : {BASEBOARD, CORNICE}) {
        // Destroyed, not hidden: the back slot is empty afterwards and the next Generate makes a
        // new entity.
        if (isFront && !IsFaceShown(false)) Destroy(kind, false);
        Generate(kind, isFront, false);
    }
}

void WallMoldings::UpdateAdjacentMoldings() {
    const auto& room = _wallEntity.GetLocationBehaviour();
    for (const auto& vertex : {_wallEntity.m_startVertex, _wallEntity.m_endVertex}) {
        // The neighbours' ends depend on this wall through LookAtEnd, so they are laid again after
        // it changes. Without a room or a vertex there is no neighbour to update.
        WallEntity* neighbour = room && vertex ? room->GetFollowingWall(*vertex, _wallEntity) : nullptr;
        if (neighbour && !neighbour->GetIsHideWall() && neighbour->GetWallMoldings()) {
            neighbour->GetWallMoldings()->GenerateAllWallMoldings();
        }
    }
}

void WallMoldings::UpdateBaseboards(const WallObjectEntity& wallObject, bool hasFaceChanged) {
    const WallAssetTypes type = wallObject.m_wallAssetTypeSelected;
    // The first group of types always affects the baseboards; the second only when the object is
    // on the front face or has just changed face.
    const bool isInTheWay =
        MoldingEntity::IsInWallAssetObstacle(type) ||
        (MoldingEntity::IsWallAssetObstacle(type) && (hasFaceChanged || wallObject.isInFrontFaceOfWall));
    if (!isInTheWay) return;
    for (const bool isFrontFace : {true, false}) {
        // Only baseboards that exist are laid again; an object on the wall doesn't create one.
        if (GetBaseboard(isFrontFace)) Generate(BASEBOARD, isFrontFace, false);
    }
}

void WallMoldings::UpdateMoldings(const WallObjectEntity& wallObject, bool hasFaceChanged) {
    UpdateBaseboards(wallObject, hasFaceChanged);
    for (const bool isFrontFace : {true, false}) {
        // Unlike baseboards, existing cornices are laid again whatever the type of the object.
        if (GetCeilingCornice(isFrontFace)) Generate(CORNICE, isFrontFace, false);
    }
}

MoldingEntity* WallMoldings::GetBaseboard(bool isFrontFace) const {
    return Slot(BASEBOARD, isFrontFace).Get();
}

MoldingEntity* WallMoldings::GetCeilingCornice(bool isFrontFace) const {
    return Slot(CORNICE, isFrontFace).Get();
}

// --- Visibility ---

void WallMoldings::Show(Kind kind, bool isFrontFace) {
    // A face that isn't shown keeps its moulding hidden, so ShowMoldings can be called for the
    // whole wall.
    if (Slot(kind, isFrontFace) && IsFaceShown(isFrontFace)) Slot(kind, isFrontFace)->ShowMoldingEntity();
}

void WallMoldings::Hide(Kind kind, bool isFrontFace) {
    if (Slot(kind, isFrontFace)) Slot(kind, isFrontFace)->RemoveMoldingEntity();
}

void WallMoldings::Destroy(Kind kind, bool isFrontFace) {
    // The slot is cleared before the entity is destroyed, so it doesn't go on referring to a
    // moulding that is gone.
    if (const auto molding = std::exchange(Slot(kind, isFrontFace), nullptr)) molding->DestroyMe();
}

void WallMoldings::ShowMoldings() {
    for (const Kind kind : {BASEBOARD, CORNICE}) {
        for (const bool isFrontFace : {true, false}) Show(kind, isFrontFace);
    }
}

void WallMoldings::HideMoldings() {
    for (const Kind kind : {BASEBOARD, CORNICE}) {
        for (const bool isFrontFace : {true, false}) Hide(kind, isFrontFace);
    }
}

// The records stay, so a later Generate can build the same profiles again.
void WallMoldings::DestroyMoldings() {
    for (const Kind kind : {BASEBOARD, CORNICE}) {
        for (const bool isFrontFace : {true, false}) Destroy(kind, isFrontFace);
    }
}

}  // namespace app
