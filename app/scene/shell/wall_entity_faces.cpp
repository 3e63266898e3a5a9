// A wall's two faces: the rooms that they look at or run into, and which of them the user works on.
#include "app/rooms/location.h"
#include "app/rooms/location_behaviour.h"
#include "app/rooms/moldings/wall_moldings.h"
#include "app/scene/reference_list.h"
#include "app/scene/shell/floor_entity.h"
#include "app/scene/shell/molding_entity.h"
#include "app/scene/shell/vertex_entity.h"
#include "app/scene/shell/wall_entity.h"
#include "engine/math/random.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"

namespace app {

using engine::Ref;
using engine::Vector3;

static constexpr float SMALLEST_GAP = 1e-6f;  // between faces in one plane
static constexpr int GAP_ATTEMPTS = 4;
static constexpr size_t MOST_COLLISIONS = 20;

Ref<ILocationBehaviour> WallEntity::GetRoomAdjacent(bool isFrontFace) const {
    const Vector3 top = facesCenterPoints[isFrontFace ? 0 : 1];
    // Subtracting the negative constant lengthens the look: from a face centre at 2.7 it goes 3.7
    // down, to one metre below zero. The centre points must be current, or the room is looked for
    // at the wall's former place.
    const auto* floor = FloorEntity::Below(top, top.y - ROOM_INTERSECTION_FLOOR_HEIGH);
    return floor ? floor->GetLocationBehaviour() : nullptr;
}

void WallEntity::SetLocationCollisions(std::vector<Ref<Location>>& locationCollisions) {
    const Vector3 start = m_startVertex->GetPosition(), way = m_endVertex->GetPosition() - start;
    // The box covers the whole wall. At 4 m long, 2.6 m high and a halfWidth of 0.1, its half
    // sizes are 2, 1.3 and 0.1; turning its z onto the normal lays x along the wall.
    const engine::OrientedBox box{{start.x + way.x / 2, height / 2, start.z + way.z / 2},
                                  {way.Length() / 2, height / 2, halfWidth},
                                  engine::Quaternion::LookRotation(GetWallNormal())};
    std::array<engine::Collider*, MOST_COLLISIONS> buffer;
    const auto& atStart = m_startVertex->GetAttachedWalls();
    const auto& atEnd = m_endVertex->GetAttachedWalls();
    for (engine::Collider* collider :
         engine::Physics::OverlapBox(box, buffer, engine::Layers::Mask({"WallFace"}))) {
        const auto* wall = collider->Owner().GetAbove<WallEntity>();
        if (!wall || Contains(atStart, wall) || Contains(atEnd, wall)) continue;
        AddOnce(locationCollisions, wall->GetLocationBehaviour()->GetLocation());
    }
}

void WallEntity::SetActiveFace(const engine::SceneObject& picked) {
    const bool isFront = m_frontFace == &picked, isBack = m_backFace == &picked;
    activeFace = isFront ? 0 : isBack ? 1 : -1;
    // Picking something else leaves activeLocation alone, so HasRoom still answers for the last
    // face picked.
    if (isFront || isBack) activeLocation = GetRoomAdjacent(isFront);
}

bool WallEntity::SetActiveFaceByRoom(bool change) {
    const auto front = GetFrontFaceRoom(), back = GetBackFaceRoom();
    // Without a front room, or with only a foreign one there, activeFace stays as it was even when
    // a change is asked for.
    if (!front || (!back && front != _locationBehaviour)) return false;
    // Between two rooms the back becomes active and the answer is false. With only the wall's own
    // room in front, the front becomes active and the answer is true.
    if (change) activeFace = back ? 1 : 0;
    return !back;
}

void WallEntity::SetExteriorActiveFaceByRoom() {
    // The front is the outer face only when no room lies before it; between two rooms the back is
    // taken.
    activeFace = GetFrontFaceRoom() ? 1 : 0;
}

bool WallEntity::CheckFrontFaceActive() {
    return isFrontFaceEnable() && !GetIsHideWall();
}

bool WallEntity::CheckBackFaceActive() {
    return isBackFaceEnable() && !GetIsHideWall() && _locationBehaviour->GetLocation().isNestedLocation;
}

void WallEntity::ActionOfActiveRoom(const std::function<void(WallEntity&)>& action) {
    _locationBehaviour->ExecuteActionOnWall(action);
}

void WallEntity::ActionOfSameFacesOfActiveRoom(const std::function<void(WallEntity&)>& action) {
    _locationBehaviour->ExecuteActionOnSameFaceAsWall(action, IsFrontFaceActive());
}

// --- A hair's breadth apart ---

Vector3 WallEntity::HairsBreadth(Vector3 direction) {
    return direction.Normalized() * engine::Random::Between(0.00001f, 0.0001f);
}

void WallEntity::SeparateFace(engine::SceneObject& face, Vector3 direction) {
    // A face that is switched off goes back to zero, so no old shift is left on it.
    const Vector3 place = face.IsActive() ? HairsBreadth(direction) : Vector3{};
    face.pose.SetLocalPosition(place);
    if (!_wallMoldings) return;
    const bool isFront = m_frontFace == &face;
    // Mouldings get the very same shift, or they would stand off their face or sink into it.
    for (auto* molding : {_wallMoldings->GetBaseboard(isFront), _wallMoldings->GetCeilingCornice(isFront)}) {
        if (molding) molding->Pose().SetLocalPosition(place);
    }
}

void WallEntity::SeparateFrom(WallEntity& other, bool isFrontFace, Vector3 direction) {
    engine::SceneObject &mine = Face(isFrontFace), &theirs = other.Face(isFrontFace);
    const auto gap = [&] {
        return std::fabs(Vector3::Dot(direction, mine.pose.LocalPosition() - theirs.pose.LocalPosition()));
    };
    // The shifts are random, so one try can land too close. The limit also ends the loop when both
    // faces are inactive: they stay at zero and never part.
    for (int attempt = 0; attempt < GAP_ATTEMPTS && gap() <= SMALLEST_GAP; ++attempt) {
        SeparateFace(mine, direction);
        other.SeparateFace(theirs, direction);
    }
}

void WallEntity::SeparateFaces() {
    const Vector3 normal = GetWallNormal();
    // The normal points to the back, so both faces move outwards, away from the wall's middle.
    SeparateFace(*m_frontFace, -normal);
    SeparateFace(*m_backFace, normal);
    for (const auto& other : m_startVertex->GetAttachedWalls()) {
        if (other == this || !(other->GetWallNormal() == normal || other->GetWallNormal() == -normal))
            continue;
        SeparateFrom(*other, true, -normal);
        SeparateFrom(*other, false, normal);
    }
}

}  // namespace app
