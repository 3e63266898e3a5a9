/*
 * Answers questions about the distance and direction between walls, corners and points from where
 * they are at the moment of the call, and keeps nothing. The two tests against a wall use a cross
 * product, which is the length of the wall times the distance from its line. A fixed limit on it
 * therefore gets stricter the longer the wall is. Directions are compared by the cosine of their
 * angle.
 */
#include "app/home/rooms/utils_walls.h"

#include <algorithm>

#include "app/core/utils.h"
#include "app/home/objects/wall_object_entity.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "engine/physics/physics.h"

namespace app {

using engine::Vector3;

bool Utils::IsSameVertexPosition(const VertexEntity& firstVertex, const VertexEntity& secondVertex) {
    return IsSameVertexPosition(firstVertex.GetPosition(), secondVertex.GetPosition());
}

bool Utils::IsVertexPositionInDistance(const VertexEntity& firstVertex, const VertexEntity& secondVertex,
                                       float distance) {
    // Heights count here, and a distance equal to the limit is still within it.
    return Vector3::Distance(firstVertex.GetPosition(), secondVertex.GetPosition()) <= distance;
}

bool Utils::IsVertexCollidingWithWall(const VertexEntity& vertex, const WallEntity& wallEntity) {
    // Twice the area between the wall and the corner, and how far apart they may be when the wall is short.
    constexpr float MOST_AREA = 0.1f, MOST_DISTANCE = 0.1f;
    const Vector3 start = wallEntity.m_startVertex->GetPosition();
    const Vector3 wall = wallEntity.m_endVertex->GetPosition() - start,
                  toCorner = vertex.GetPosition() - start;
    const float length = wall.Length(), along = Vector3::Dot(toCorner, wall.Normalized());
    const float area = std::fabs(wall.z * toCorner.x - wall.x * toCorner.z);
    // On a 4 m wall the first limit allows 0.1 / 4 = 2.5 cm. On one of 0.3 m it would allow 33 cm,
    // so there the second takes over: 0.1 * 0.3 = 0.03, which is 10 cm. The ends don't count, and
    // a wall without length has nothing between them.
    return along > 0 && along < length && area <= MOST_AREA && area <= MOST_DISTANCE * length;
}

bool Utils::IsPointCollidingWithWall(Vector3 point, const WallEntity& wallEntity) {
    constexpr float MOST_AREA = 0.001f;  // twice that between the wall and the point
    const Vector3 start = wallEntity.m_startVertex->GetPosition(),
                  end = wallEntity.m_endVertex->GetPosition();
    const Vector3 wall = end - start, toPoint = point - start;
    // On a 4 m wall this allows a quarter of a millimetre.
    return IsCBetweenAB(start, end, point) && std::fabs(toPoint.x * wall.z - toPoint.z * wall.x) <= MOST_AREA;
}

bool Utils::CheckPointCollisionWithFurniture(Vector3 point,
                                             std::span<const engine::Ref<WallObjectEntity>> wallObjects) {
    constexpr float RADIUS = 0.1f;
    const engine::LayerMask furniture = engine::Layers::Mask({"WallAsset"});
    return std::any_of(wallObjects.begin(), wallObjects.end(), [&](const auto& object) {
        engine::Collider* touched = nullptr;
        // Takes the height from the object, so the point may be given on the floor. The references
        // must not be null.
        const Vector3 center{point.x, object->Pose().Position().y, point.z};
        // Room for one collider is enough, as only whether something is touched matters. It may
        // belong to another object of that layer than the one that gave the height.
        return !engine::Physics::OverlapSphere(center, RADIUS, {&touched, 1}, furniture).empty();
    });
}

bool Utils::AreWallsInSameDirection(const WallEntity& firstWall, const WallEntity& secondWall,
                                    float threshold) {
    return std::fabs(Vector3::Dot(firstWall.GetWallDirection(), secondWall.GetWallDirection())) >= threshold;
}

bool Utils::AreWallsInOppositeDirection(const WallEntity& firstWall, const WallEntity& secondWall,
                                        float threshold) {
    return Vector3::Dot(firstWall.GetWallDirection(), secondWall.GetWallDirection()) < threshold;
}

}  // namespace app
