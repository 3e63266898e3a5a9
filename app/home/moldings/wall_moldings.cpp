/*
 * Lays the baseboards and cornices on both faces of a wall and shows, hides or destroys them. A
 * record for each place says which profile it has; Generate reads it, finds through LookAtEnd and
 * Extension how far the moulding reaches at the corners, and has a MoldingEntity lay the pieces.
 * It then applies the record's material if the moulding is new or faces another room, and hides
 * what should not be seen. Slots, rooms and pending materials are kept by the same index, that of
 * IndexOf.
 */
#include "app/home/moldings/wall_moldings.h"

#include <optional>

#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/objects/wall_object_entity.h"
#include "app/home/records/molding_data.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/wall_type_controller.h"
#include "app/home/shell/molding_entity.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_faces.h"
#include "app/home/shell/wall_visibility.h"

namespace app {

using engine::Ref;
using engine::Vector3;

static constexpr float WIDTH_OFFSET = 0.01f;        // more at open right angles, in metres
static constexpr float RIGHT_ANGLE_TOLERANCE = 10;  // degrees
static constexpr float STRAIGHT_TOLERANCE = 0.1f;   // degrees
static constexpr float OFF_BACK_FACE = 0.002f;      // metres

// In the order of IndexOf, which must change together with it.
static constexpr const char* NAMES[] = {"BaseboardFrontFace_", "BaseboardBackFace_",
                                        "CeilingCorniceFrontFace_", "CeilingCorniceBackFace_"};

size_t WallMoldings::IndexOf(Place place) {
    // The front comes before the back and baseboards before cornices: the cornice of the back is 2
    // + 1 = 3, "CeilingCorniceBackFace_".
    return (place.kind == MoldingKind::Baseboard ? 0 : 2) + (place.isFrontFace ? 0 : 1);
}

MoldingEntity* WallMoldings::GetMolding(Place place) const {
    return Molding(place).Get();
}

// --- The records ---

WallMoldings::WallMoldings(WallEntity& wall) : _wallEntity(wall) {
    // Empty data is completed at once, so that Record finds a record for each place from the
    // start.
    GenerateAllWallMoldingsData(std::make_shared<MoldingEntityData>());
}

const std::shared_ptr<MoldingData>& WallMoldings::Record(Place place) const {
    const MoldingEntityData& data = *_entityData;
    if (place.kind == MoldingKind::Baseboard)
        return place.isFrontFace ? data.frontFaceBaseboard : data.backFaceBaseboard;
    return place.isFrontFace ? data.frontCeilingCornice : data.backCeilingCornice;
}

void WallMoldings::GenerateAllWallMoldingsData(const std::shared_ptr<MoldingEntityData>& data) {
    _entityData = data;
    const auto complete = [](std::shared_ptr<MoldingData>& record, MoldingsId usual) {
        // Fills the gaps in the data handed in, which is kept and not copied. A wall without
        // records thus has bevelled baseboards and no cornices, while records that exist keep
        // their profile.
        if (!record) record = MoldingData::Make(usual, true);
        record->InitializeMaterial();
    };
    complete(data->frontFaceBaseboard, MoldingsId::baseboardBisel);
    complete(data->backFaceBaseboard, MoldingsId::baseboardBisel);
    complete(data->frontCeilingCornice, MoldingsId::none);
    complete(data->backCeilingCornice, MoldingsId::none);
}

// --- Laying them ---

bool WallMoldings::IsFaceShown(bool isFrontFace) const {
    const WallFaces& faces = _wallEntity.GetWallFaces();
    return isFrontFace ? faces.CheckFrontFaceActive() : faces.CheckBackFaceActive();
}

bool WallMoldings::CanHave(MoldingKind kind) const {
    return kind == MoldingKind::Baseboard || WallTypeController::HasWallTypeCeilingMoldings(_wallEntity);
}

// From one direction to another, in (-180, 180]; positive when the second points to the left of the first.
static float CornerAngle(Vector3 from, Vector3 to) {
    const float angle = Vector3::Angle(from, to);
    // From +z to +x gives 90 and from +x to +z gives -90. Exactly opposite directions give 180, as
    // the difference is then 0.
    return from.z * to.x - from.x * to.z < 0 ? -angle : angle;
}

// Tells whether the moulding has to reach past the wall's end to meet the next one, and the angle
// of the corner there. The room's own next wall decides if it can be seen. Otherwise the walls
// back to back are asked, and one whose corner is not open closes this end. With no neighbour at
// all the end is open and the angle 0.
WallMoldings::End WallMoldings::LookAtEnd(const ILocationBehaviour& room, bool atStart,
                                          bool isFrontFace) const {
    float angle = 0;
    // Nothing when no visible wall of that room goes on there.
    const auto isOpen = [&](const WallEntity& wall, const ILocationBehaviour& its) -> std::optional<bool> {
        WallEntity* neighbour = its.GetFollowingWall(atStart ? *wall.m_startVertex : *wall.m_endVertex, wall);
        if (!neighbour || neighbour->GetWallVisibility().GetIsHideWall()) return std::nullopt;
        const Vector3 way = wall.GetWallDirection(), other = neighbour->GetWallDirection();
        angle = atStart ? CornerAngle(way, -other) : CornerAngle(other, -way);
        // For a wall along +x whose next wall goes on along +z, the angle at the end is -90: the
        // front is open and the back is not. Along -z it is 90, the other way round. A wall going
        // straight on gives 180, which rounding can turn into about -180; the tolerance keeps the
        // front closed then.
        return isFrontFace ? angle < 0 && angle > -180 + STRAIGHT_TOLERANCE : angle >= 0;
    };
    if (const auto own = isOpen(_wallEntity, room)) return {*own, angle};
    for (const auto& peer : WallMergedEntityComponent::GetMergedWalls(_wallEntity)) {
        const auto theirs = isOpen(*peer, *peer->GetLocationBehaviour());
        if (theirs && !*theirs) return {false, angle};
    }
    return {true, angle};
}

Vector3 WallMoldings::Extension(const ILocationBehaviour& room, bool atStart, bool isFrontFace) const {
    const End end = LookAtEnd(room, atStart, isFrontFace);
    if (!end.isOpen) return {};
    // Right angles are those between 80 and 100 degrees. With a halfWidth of 0.05 such an end
    // reaches 0.06 metres further, other open ends 0.05; at the start this goes against the wall's
    // direction.
    const bool isRightAngle = std::fabs(std::fabs(end.angle) - 90) < RIGHT_ANGLE_TOLERANCE;
    const float length = _wallEntity.halfWidth + (isRightAngle ? WIDTH_OFFSET : 0);
    return _wallEntity.GetWallDirection() * (atStart ? -length : length);
}

void WallMoldings::Generate(Place place, bool regenerate) {
    Generate(place, regenerate, _wallEntity.GetWallFaces().GetRoomAdjacent(place.isFrontFace));
}

void WallMoldings::Generate(Place place, bool regenerate, const Ref<ILocationBehaviour>& room) {
    const auto [kind, isFrontFace] = place;
    const bool isBaseboard = kind == MoldingKind::Baseboard;
    // The entity and the room it was seen from are kept, so a moulding that returns in the same
    // room is not given its material again by Generate.
    if (GetMoldingData(place).moldingId == MoldingsId::none || !CanHave(kind) || !room) return Hide(place);
    Vector3 base{0, -BuildMeasures::GetVertexHeight(), 0};
    // A cornice lies above the baseboard's level by the wall's height less its full width: 2.4 for
    // a height of 2.5 and a halfWidth of 0.05.
    if (!isBaseboard) base.y += _wallEntity.height - 2 * _wallEntity.halfWidth;
    MoldingEntity::Layout layout;
    layout.startVertex = isFrontFace;
    layout.createSections = isBaseboard;
    // The front is laid from the wall's start to its end and the back from the end to the start,
    // so for the back the first offset belongs to the wall's end.
    layout.startPositionOffset = base + Extension(*room, isFrontFace, isFrontFace);
    layout.endPositionOffset = base + Extension(*room, !isFrontFace, isFrontFace);

    auto& slot = moldings[IndexOf(place)];
    const bool isNew = !slot;
    if (isNew) slot = MoldingEntity::InstantiateMoldingEntity(_wallEntity);
    MoldingEntity& molding = *slot;
    molding.SetData(Record(place));
    // Pieces are laid in the world and then moved off the face with the moulding.
    Vector3 position = molding.Pose().LocalPosition();
    if (isBaseboard && !isFrontFace) {
        const Vector3 normal = _wallEntity.GetWallNormal();
        // The shift is 2 millimetres along each axis, since copysign gives 1 or -1 even for a 0:
        // the normal (0, 0, -1) gives (0.002, 0.002, -0.002).
        position = Vector3{std::copysign(1.0f, normal.x), 1, std::copysign(1.0f, normal.z)} * OFF_BACK_FACE;
    }
    // Takes away the shift left by the last call, which would otherwise count while the pieces are
    // laid.
    molding.Pose().SetLocalPosition({});
    molding.CreateMoldingEntity(layout, regenerate);
    molding.Pose().SetLocalPosition(position);

    molding.SetName(NAMES[IndexOf(place)] + _wallEntity.Owner().name);
    _wallEntity.CreateMoldingNode(molding,
                                  isBaseboard ? SceneNodeType::BaseBoard : SceneNodeType::CeilingCornice);
    const auto before = std::exchange(seenFrom[IndexOf(place)], room);
    // When neither has changed, the material is left to the caller, as in SetMoldingId.
    if (isNew || before != room) ApplyRecord(place, room);
    // Comes last because the pieces have just been laid without regard to whether the face is
    // shown.
    if (!IsVisible(place)) Hide(place);
}

void WallMoldings::GenerateAllWallMoldings() {
    const WallFaces& faces = _wallEntity.GetWallFaces();
    const auto front = faces.GetFrontFaceRoom(), back = faces.GetBackFaceRoom();
    for (const Place place : ALL) Generate(place, false, place.isFrontFace ? front : back);
}

void WallMoldings::UpdateSelectedWallMoldings() {
    const WallFaces& faces = _wallEntity.GetWallFaces();
    const bool isFront = faces.IsFrontFaceActive();
    // With neither face active, the back is still laid if there are rooms on both sides.
    if (!isFront && !faces.IsBackFaceActive() && !(faces.GetFrontFaceRoom() && faces.GetBackFaceRoom()))
        return;
    for (const MoldingKind kind : {MoldingKind::Baseboard, MoldingKind::CeilingCornice}) {
        // While the front is active, mouldings of a back that is not shown are destroyed and not
        // just hidden.
        if (isFront && !IsFaceShown(false)) Destroy({kind, false});
        Generate({kind, isFront}, false);
    }
}

// How far a neighbour's mouldings reach depends on this wall's direction and on whether it is
// hidden, so they are laid again when this wall changes. This wall's own are not touched.
void WallMoldings::UpdateAdjacentMoldings() {
    const auto& room = _wallEntity.GetLocationBehaviour();
    for (const auto& vertex : {_wallEntity.m_startVertex, _wallEntity.m_endVertex}) {
        WallEntity* neighbour = room && vertex ? room->GetFollowingWall(*vertex, _wallEntity) : nullptr;
        if (!neighbour || neighbour->GetWallVisibility().GetIsHideWall()) continue;
        // Those of the walls behind it end there, too.
        auto walls = WallMergedEntityComponent::GetMergedWalls(*neighbour);
        walls.push_back(*neighbour);
        for (const auto& wall : walls) {
            if (wall->GetWallMoldings()) wall->GetWallMoldings()->GenerateAllWallMoldings();
        }
    }
}

void WallMoldings::UpdateBaseboards(const WallObjectEntity& wallObject) {
    const WallAssetTypes type = wallObject.m_wallAssetTypeSelected;
    // Only doors, windows and the like that count as obstacles can change a baseboard; for other
    // objects nothing is laid again.
    if (!MoldingEntity::IsInWallAssetObstacle(type) && !MoldingEntity::IsWallAssetObstacle(type)) return;
    for (const bool isFrontFace : {true, false}) {
        const Place baseboard{MoldingKind::Baseboard, isFrontFace};
        if (Molding(baseboard)) Generate(baseboard, false);
    }
}

// --- Visibility ---

// Rooms that low walls open to the sky have no ceiling for cornices.
bool WallMoldings::IsVisible(Place place) const {
    if (GetMoldingData(place).moldingId == MoldingsId::none || !IsFaceShown(place.isFrontFace)) return false;
    return place.kind == MoldingKind::Baseboard ||
           (CanHave(place.kind) && !_wallEntity.GetLocationBehaviour()->CheckLocationType());
}

void WallMoldings::Show(Place place) {
    // Shows only what was laid before; a missing moulding is left to Generate.
    if (!Molding(place)) return;
    IsVisible(place) ? Molding(place)->ShowMoldingEntity() : Hide(place);
}

void WallMoldings::Hide(Place place) {
    if (Molding(place)) Molding(place)->RemoveMoldingEntity();
}

void WallMoldings::Destroy(Place place) {
    // The slot is emptied, unlike in Hide, so the next Generate makes a new entity and applies the
    // record's material to it.
    if (const auto molding = std::exchange(moldings[IndexOf(place)], nullptr)) molding->DestroyMe();
}

void WallMoldings::ShowMoldings() {
    for (const Place place : ALL) Show(place);
}

void WallMoldings::ShowCeilingCornices() {
    for (const bool isFrontFace : {true, false}) Show({MoldingKind::CeilingCornice, isFrontFace});
}

void WallMoldings::HideMoldings() {
    for (const Place place : ALL) Hide(place);
}

void WallMoldings::DestroyMoldings() {
    for (const Place place : ALL) Destroy(place);
}

}  // namespace app
