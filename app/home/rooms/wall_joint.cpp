#include "app/home/rooms/wall_joint.h"

#include <optional>

#include "app/home/joining/wall_map.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"

namespace app {

using engine::Vector3;

static constexpr float OVERLAP = 0.001f;  // of faces that meet, in metres: no light between them
static constexpr float SAME_WAY = 5;      // degrees; such walls lie on one another
static constexpr float SHARPEST_TURN =
    -0.9f;  // the least cosine; faces that turn back more meet too far away

static Vector3 OnFloor(const VertexEntity& corner) {
    const Vector3 position = corner.GetPosition();
    return {position.x, 0, position.z};
}

static Vector3 ToTheLeft(Vector3 way) {
    return {-way.z, 0, way.x};
}

// Lower ones and hidden ones leave the corner open.
static bool Closes(const WallEntity& other, const WallEntity& wall) {
    return &other != &wall && other.height >= wall.height && !other.GetWallVisibility().GetIsHideWall();
}

WallJoint::WallJoint(const WallEntity& wall, const VertexEntity& corner) {
    const Vector3 place = OnFloor(corner);
    const Vector3 way = (place - OnFloor(*wall.GetOppositeVertex(corner))).Normalized();

    // The ways into the next walls around the corner, clockwise and the other way round.
    std::optional<Vector3> nextLeft, nextRight;
    float least = 360 - SAME_WAY, most = SAME_WAY;
    bool hasFadedOne = false;
    for (const WallEntity* other : WallMap::Instance().EndingAt(corner.GetPosition())) {
        if (!Closes(*other, wall)) continue;
        const VertexEntity& itsCorner = *other->GetCoincidentVertex(corner);
        const Vector3 away =
            (OnFloor(*other->GetOppositeVertex(itsCorner)) - OnFloor(itsCorner)).Normalized();
        float turn = Vector3::SignedAngle(-way, away, Vector3::Up());
        if (turn < 0) turn += 360;
        if (turn < SAME_WAY || turn > 360 - SAME_WAY) continue;
        hasFadedOne |= other->GetWallVisibility().m_isWallTransparent;
        if (turn < least) {
            least = turn;
            nextLeft = away;
        }
        if (turn > most) {
            most = turn;
            nextRight = away;
        }
    }

    const auto meet = [&](const std::optional<Vector3>& away, float side) {
        const float cosine = away ? Vector3::Dot(way, *away) : -1;
        if (cosine < SHARPEST_TURN)
            return place + ToTheLeft(way) * (side * wall.halfWidth) + way * wall.halfWidth;
        const Vector3 edge = (ToTheLeft(way) + ToTheLeft(*away)) * (side * wall.halfWidth / (1 + cosine));
        return place + edge + way * OVERLAP;
    };
    left = meet(nextLeft, 1);
    right = meet(nextRight, -1);
    isOpen = !nextLeft || hasFadedOne;
    middle = nextLeft ? place : (left + right) / 2;
}

}  // namespace app
