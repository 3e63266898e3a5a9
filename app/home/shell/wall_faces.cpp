/*
 * Works out which room each face of a wall looks at, keeps the face that the user works on, and
 * moves the faces of walls in line slightly apart. A room is found by looking for a floor below
 * the centre of a face, and the choice of the active face by room rests on that answer. A move
 * sets the face's local position afresh and doesn't add to the last one, so it can be repeated.
 * Moldings go with their face.
 */
#include "app/home/shell/wall_faces.h"

#include "app/home/moldings/wall_moldings.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/molding_entity.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/math/random.h"

namespace app {

using engine::Ref;
using engine::Vector3;

static constexpr float SMALLEST_GAP = 1e-6f;  // between faces in one plane
// With even draws, two lengths from HairsBreadth lie within SMALLEST_GAP of each other about once
// in 45 times, so a few tries do. The limit is needed because two inactive faces both stay at
// zero, and no try would part them.
static constexpr int GAP_ATTEMPTS = 4;

engine::SceneObject& WallFaces::Face(bool isFrontFace) const {
    return isFrontFace ? *_wallEntity.m_frontFace : *_wallEntity.m_backFace;
}

// --- The active one ---

void WallFaces::SetActiveFace(const engine::SceneObject& picked) {
    const bool isFront = &Face(true) == &picked, isBack = &Face(false) == &picked;
    activeFace = isFront ? 0 : isBack ? 1 : -1;
    // HasRoom answers for this room; the other setters move only activeFace and leave it alone.
    if (isFront || isBack) activeLocation = GetRoomAdjacent(isFront);
}

bool WallFaces::SetActiveFaceByRoom() {
    const auto front = GetFrontFaceRoom(), back = GetBackFaceRoom();
    // Without a room in front, or with one that isn't the wall's own and none behind, activeFace
    // stays as it was. With rooms on both sides it becomes 1 and the answer is false.
    if (!front || (!back && front != _wallEntity.GetLocationBehaviour())) return false;
    activeFace = back ? 1 : 0;
    return !back;
}

void WallFaces::SetExteriorActiveFaceByRoom() {
    // If a room lies in front, the back is taken as the outside; with none in front it is the
    // front, whatever lies behind.
    activeFace = GetFrontFaceRoom() ? 1 : 0;
}

engine::MeshRenderer* WallFaces::GetRenderer() const {
    return activeFace == 0   ? _wallEntity.m_frontRenderer.Get()
           : activeFace == 1 ? _wallEntity.m_backRenderer.Get()
                             : nullptr;
}

// --- Which are shown ---

bool WallFaces::isFrontFaceEnable() const {
    return Face(true).IsActive();
}

bool WallFaces::isBackFaceEnable() const {
    return Face(false).IsActive();
}

bool WallFaces::CheckFrontFaceActive() const {
    return isFrontFaceEnable() && !_wallEntity.GetWallVisibility().GetIsHideWall();
}

bool WallFaces::CheckBackFaceActive() const {
    return isBackFaceEnable() && !_wallEntity.GetWallVisibility().GetIsHideWall() &&
           _wallEntity.GetLocationBehaviour()->GetLocation().isNestedLocation;
}

// --- The rooms that they look at ---

Ref<ILocationBehaviour> WallFaces::GetRoomAdjacent(bool isFrontFace) const {
    const Vector3 top = _wallEntity.facesCenterPoints[isFrontFace ? 0 : 1];
    const auto* floor = FloorEntity::Below(top, top.y - WallEntity::ROOM_INTERSECTION_FLOOR_HEIGH);
    if (!floor) return nullptr;
    const auto &room = floor->GetLocationBehaviour(), &own = _wallEntity.GetLocationBehaviour();
    // In a sharp corner a short wall stands within the next one: its front is above the room behind that.
    // A wall that is being made has no room of its own yet.
    const bool isBehindNext =
        isFrontFace && own && room != own && !room->GetLocation().IsInside(own->GetLocation());
    // For the front, the wall's own room and rooms inside it count, while a neighbour beyond gives
    // null. The back has no such limit.
    return isBehindNext ? nullptr : room;
}

// --- A hair's breadth apart ---

Vector3 WallFaces::HairsBreadth(Vector3 direction) {
    return direction.Normalized() * engine::Random::Between(0.00001f, 0.0001f);
}

void WallFaces::SeparateFace(bool isFrontFace, Vector3 direction) {
    const Vector3 place = Face(isFrontFace).IsActive() ? HairsBreadth(direction) : Vector3{};
    Face(isFrontFace).pose.SetLocalPosition(place);
    const WallMoldings* moldings = _wallEntity.GetWallMoldings();
    if (!moldings) return;
    for (const MoldingKind kind : {MoldingKind::Baseboard, MoldingKind::CeilingCornice}) {
        if (auto* molding = moldings->GetMolding({kind, isFrontFace}))
            molding->Pose().SetLocalPosition(place);
    }
}

void WallFaces::SeparateFrom(WallEntity& other, bool isFrontFace, Vector3 direction) {
    WallFaces& theirs = other.GetWallFaces();
    const auto gap = [&] {
        return std::fabs(Vector3::Dot(direction, Face(isFrontFace).pose.LocalPosition() -
                                                     theirs.Face(isFrontFace).pose.LocalPosition()));
    };
    // Both faces move in each try, and along the same direction, so only the difference between
    // two random lengths parts them.
    for (int attempt = 0; attempt < GAP_ATTEMPTS && gap() <= SMALLEST_GAP; ++attempt) {
        SeparateFace(isFrontFace, direction);
        theirs.SeparateFace(isFrontFace, direction);
    }
}

void WallFaces::SeparateFaces() {
    const Vector3 normal = _wallEntity.GetWallNormal();
    SeparateFace(true, -normal);
    SeparateFace(false, normal);
    for (const auto& other : _wallEntity.m_startVertex->GetAttachedWalls()) {
        const Vector3 its = other->GetWallNormal();
        if (other == &_wallEntity || !(its == normal || its == -normal)) continue;
        SeparateFrom(*other, true, -normal);
        SeparateFrom(*other, false, normal);
    }
}

}  // namespace app
