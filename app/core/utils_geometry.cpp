#include <algorithm>
#include <limits>

#include "app/core/utils.h"

namespace app {

using engine::INFINITE;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr float SAME_POSITION = 0.05f;

// A position along a segment that counts as on it: its end does, its start doesn't. Not a number never does.
bool IsWithin(float share) {
    return share >= std::numeric_limits<float>::denorm_min() && share <= 1;
}

}  // namespace

bool Utils::IsCBetweenAB(Vector3 A, Vector3 B, Vector3 C) {
    return Vector3::Dot((B - A).Normalized(), (C - B).Normalized()) < 0 &&
           Vector3::Dot((A - B).Normalized(), (C - A).Normalized()) < 0;
}

bool Utils::IsCBetweenABParalel(Vector3 A, Vector3 B, Vector3 C) {
    constexpr float TOLERANCE = 0.01f;
    return std::fabs(Vector3::Dot((B - A).Normalized(), (B - C).Normalized()) - 1) < TOLERANCE &&
           std::fabs(Vector3::Dot((A - B).Normalized(), (A - C).Normalized()) - 1) < TOLERANCE;
}

bool Utils::AreABCOneTheSameLine(Vector3 A, Vector3 B, Vector3 C) {
    return engine::Approximately(Vector3::Project(A - B, A - C).Length(), (A - B).Length());
}

bool Utils::IsSameVertexPosition(Vector3 firstVertex, Vector3 secondVertex) {
    return Vector3::Distance(firstVertex, secondVertex) <= SAME_POSITION;
}

Vector3 Utils::VectorIntersectionPoint2D(Vector3 startPointInVector1, Vector3 endPointInVector1,
                                         Vector3 startPointInVector2, Vector3 endPointInVector2) {
    const Vector3 first = endPointInVector1 - startPointInVector1;
    const Vector3 second = endPointInVector2 - startPointInVector2;
    const Vector3 between = startPointInVector1 - startPointInVector2;
    // 0 for parallel ones, whose shares are no numbers.
    const float cross = first.x * second.z - first.z * second.x;
    const float alongFirst = (between.z * second.x - between.x * second.z) / cross;
    const float alongSecond = (first.x * between.z - first.z * between.x) / cross;
    if (cross == 0 || !IsWithin(alongFirst) || !IsWithin(alongSecond)) return {INFINITE, INFINITE, INFINITE};
    return {startPointInVector1.x + first.x * alongFirst, startPointInVector1.y,
            startPointInVector1.z + first.z * alongFirst};
}

float Utils::GetPolygonArea(std::span<const Vector2> vertex) {
    float sum = 0;
    for (size_t i = 1; i < vertex.size(); ++i) sum += Vector2::Cross(vertex[i], vertex[i - 1]);
    return std::fabs(sum) / 2;
}

float Utils::GetPolygonArea(std::span<const Vector3> vertex) {
    float area = 0;
    for (size_t i = 0; i < vertex.size(); ++i) {
        const Vector3 next = vertex[(i + 1) % vertex.size()];
        area += (next.x - vertex[i].x) * (next.z + vertex[i].z) * 0.5f;
    }
    return area;
}

// Counts the edges that a ray from the point towards +x crosses.
bool Utils::InsidePolygon(std::span<const Vector3> polygon, Vector3 p) {
    bool isInside = false;
    for (size_t i = 0; i < polygon.size(); ++i) {
        const Vector3 from = polygon[i], to = polygon[(i + 1) % polygon.size()];
        if (p.z <= std::min(from.z, to.z) || p.z > std::max(from.z, to.z) || p.x > std::max(from.x, to.x))
            continue;
        const float crossing = from.x + (p.z - from.z) * (to.x - from.x) / (to.z - from.z);
        if (from.x == to.x || p.x <= crossing) isInside = !isInside;
    }
    return isInside;
}

bool Utils::GroupVerticesInsidePolygon(std::span<const Vector3> polygon,
                                       std::span<const Vector3> verticesGroup) {
    return std::all_of(verticesGroup.begin(), verticesGroup.end(),
                       [&](Vector3 point) { return InsidePolygon(polygon, point); });
}

bool Utils::IsAnyVertexInsidePolygon(std::span<const Vector3> polygon,
                                     std::span<const Vector3> verticesGroup) {
    return std::any_of(verticesGroup.begin(), verticesGroup.end(),
                       [&](Vector3 point) { return InsidePolygon(polygon, point); });
}

}  // namespace app
