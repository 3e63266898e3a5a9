// How walls, corners and what hangs on walls lie to one another.
#pragma once

#include <span>

#include "engine/math/vector.h"

namespace engine {
template <class T>
class Ref;
}

namespace app {

class VertexEntity;
class WallEntity;
class WallObjectEntity;

namespace Utils {

bool IsSameVertexPosition(const VertexEntity& firstVertex, const VertexEntity& secondVertex);
bool IsVertexPositionInDistance(const VertexEntity& firstVertex, const VertexEntity& secondVertex,
                                float distance);
// The corner lies beside the wall, between its ends, at most 10 cm from its middle line and closer still
// for walls longer than a metre.
bool IsVertexCollidingWithWall(const VertexEntity& vertex, const WallEntity& wallEntity);
// The point lies on the wall's middle line, between its ends, whatever their heights.
bool IsPointCollidingWithWall(engine::Vector3 point, const WallEntity& wallEntity);
// Something that hangs on a wall is less than 10 cm from the point, at the height of one of these.
bool CheckPointCollisionWithFurniture(engine::Vector3 point,
                                      std::span<const engine::Ref<WallObjectEntity>> wallObjects);
// Or the opposite one. The threshold is the least cosine of the angle between them.
bool AreWallsInSameDirection(const WallEntity& firstWall, const WallEntity& secondWall, float threshold);
// The cosine of the angle between them lies below the threshold, which is near -1.
bool AreWallsInOppositeDirection(const WallEntity& firstWall, const WallEntity& secondWall, float threshold);

}  // namespace Utils

}  // namespace app
