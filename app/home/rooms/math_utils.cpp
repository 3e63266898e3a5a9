/*
 * Measures points against segments, with a tolerance at the ends, and converts a camera's vertical
 * angle to its horizontal one.
 */
#include "app/home/rooms/math_utils.h"

#include <algorithm>

#include "engine/graphics/camera.h"

namespace app {

using engine::Vector3;

static constexpr float MARGIN = 0.01f;

float MathUtils::DistanceToSegment(Vector3 testPoint, Vector3 originPoint, Vector3 endPoint) {
    const float length = Vector3::Distance(originPoint, endPoint);
    const Vector3 way = (endPoint - originPoint).Normalized();
    // Sideways distance drops out here. On a segment from x = 0 to 4, a point at x = 1 has its
    // foot 3 from the farther end, which gives 0; one at x = 6 gives 6.
    const Vector3 foot = originPoint + way * Vector3::Dot(testPoint - originPoint, way);
    const float farther = std::max(Vector3::Distance(foot, originPoint), Vector3::Distance(foot, endPoint));
    return farther < length - MARGIN ? 0 : farther;
}

float MathUtils::DistanceToExtremes(Vector3 testPoint, Vector3 originPoint, Vector3 endPoint) {
    const float length = Vector3::Distance(originPoint, endPoint);
    const auto [nearer, farther] =
        std::minmax({Vector3::Distance(testPoint, originPoint), Vector3::Distance(testPoint, endPoint)});
    return farther < length - MARGIN ? 0 : nearer;
}

float MathUtils::GetHalfHorizontalCameraAngle(const engine::Camera& camera) {
    const float halfVertical = camera.FieldOfView() / 2 * engine::RADIANS;
    // Tangents scale with the aspect, angles don't: 90 degrees at an aspect of 2 give atan(2),
    // about 63.4.
    return std::atan(std::tan(halfVertical) * camera.Aspect()) * engine::DEGREES;
}

}  // namespace app
