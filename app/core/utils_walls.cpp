#include "app/core/utils.h"
#include "app/scene/vertex_entity.h"
#include "app/scene/wall_entity.h"

namespace app {

using engine::Vector3;

bool Utils::IsSameVertexPosition(const VertexEntity& firstVertex, const VertexEntity& secondVertex) {
    return IsSameVertexPosition(firstVertex.GetPosition(), secondVertex.GetPosition());
}

bool Utils::IsVertexCollidingWithWall(const VertexEntity& vertex, const WallEntity& wallEntity) {
    // Twice the area between the wall and the corner, and how far apart they may be when the wall is short.
    constexpr float MOST_AREA = 0.1f, MOST_DISTANCE = 0.1f;
    const Vector3 start = wallEntity.m_startVertex->GetPosition();
    const Vector3 wall = wallEntity.m_endVertex->GetPosition() - start, toCorner = vertex.GetPosition() - start;
    const float length = wall.Length(), along = Vector3::Dot(toCorner, wall.Normalized());
    const float area = std::fabs(wall.z * toCorner.x - wall.x * toCorner.z);
    return along > 0 && along < length && area <= MOST_AREA && area <= MOST_DISTANCE * length;
}

bool Utils::AreWallsInSameDirection(const WallEntity& firstWall, const WallEntity& secondWall, float threshold) {
    return std::fabs(Vector3::Dot(firstWall.GetWallDirection(), secondWall.GetWallDirection())) >= threshold;
}

}  // namespace app
