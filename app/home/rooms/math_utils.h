// Where a point lies beside a segment, and how wide a camera sees.
#pragma once

#include "engine/math/vector.h"

namespace engine {
class Camera;
}

namespace app {

class MathUtils {
public:
    // Both answer 0 for a point that lies within the segment, at least 1 cm from either end. Otherwise the
    // first answers how far the point's foot on the segment's line is from the farther end, the second how
    // far the point itself is from the nearer one.
    static float DistanceToSegment(engine::Vector3 testPoint, engine::Vector3 originPoint,
                                   engine::Vector3 endPoint);
    static float DistanceToExtremes(engine::Vector3 testPoint, engine::Vector3 originPoint,
                                    engine::Vector3 endPoint);

    static float GetHalfHorizontalCameraAngle(const engine::Camera& camera);  // in degrees
};

}  // namespace app
