// Where the selected object comes to stand while the pointer drags it.
#include "app/editing/dragging/wall_object_transform_controller.h"
#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/objects/wall_object_entity.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/placement/wall_finder.h"
#include "app/placement/wall_object_shape.h"
#include "engine/graphics/camera.h"

namespace app {

using engine::Plane;
using engine::Ray;
using engine::Vector3;

static constexpr float HAIR = 0.01f;  // in metres, to be surely beside the next wall
static constexpr float STEP = 0.1f;   // in height

// --- Which wall. While the pointer is over the object, that stays on its wall and on this side of it ---

static bool IsInWall(const WallEntity& wall, Vector3 point) {
    const Vector3 from = point - wall.m_startVertex->GetPosition();
    return WallMergedEntityComponent::IsWithinLength(wall, point) &&
           std::fabs(Vector3::Dot(from, wall.GetWallNormal())) < wall.halfWidth;
}

WallSpot WallObjectTransformController::TranslateWallAsset2D(const Ray& pointer) const {
    float distance = 0;
    Plane::Through({}, Vector3::Up()).Raycast(pointer, distance);
    const Vector3 point = pointer.At(distance);
    const auto& own = selectedAsset->m_attachedWall;
    const bool isInFront = selectedAsset->isInFrontFaceOfWall;
    const bool isOnOwn = IsUnder(pointer) || IsInWall(*own, point);
    const bool isIndoors = !OpensWall(selectedAsset->m_wallAssetTypeSelected) &&
                           !WallSpot{own, isInFront, selectedAsset->Pose().Position()}.IsOutdoors();
    const auto other = isOnOwn ? std::nullopt : walls->InPlan(point, isIndoors);
    return other ? WallSpot{other->wall, other->isFrontFace, point} : WallSpot{own, isInFront, point};
}

std::optional<WallSpot> WallObjectTransformController::TranslateWallAsset3D(const Ray& pointer) const {
    const auto& own = selectedAsset->m_attachedWall;
    std::optional<WallSpot> spot = WallSpot{own, selectedAsset->isInFrontFaceOfWall, {}};
    if (!IsUnder(pointer)) spot = walls->InView(pointer, own.Get());
    if (!spot) return {};
    // As far before the wall as it was gripped, so that it stays under the pointer.
    const Vector3 depth = gripped - start.wall->m_startVertex->GetPosition();
    const Vector3 back = start.rotation * Vector3::Back();
    const Vector3 normal = spot->wall->GetWallNormal(spot->isFrontFace);
    const Plane plane =
        Plane::Through(spot->wall->m_startVertex->GetPosition() + normal * Vector3::Dot(depth, back), normal);
    float distance = 0;
    if (!plane.Raycast(pointer, distance)) return {};
    spot->position = pointer.At(distance);
    return spot;
}

// --- Where on it ---

std::optional<WallPlace> WallObjectTransformController::PlaceAt(const WallSpot& spot,
                                                                const WallObjectShape& shape) const {
    const WallEntity& wall = *spot.wall;
    const Vector3 from = wall.m_startVertex->GetPosition(), way = wall.GetWallDirection();
    const float length = Vector3::Distance(from, wall.m_endVertex->GetPosition());
    const float end = shape.size.x / 2 + BuildMeasures::GetCornerRadius() + HAIR;
    if (length < 2 * end) return {};
    const Vector3 wanted = start.position + spot.position - gripped;
    const float along = std::clamp(Vector3::Dot(wanted - from, way), end, length - end);
    const Vector3 normal = wall.GetWallNormal(spot.isFrontFace);
    Vector3 position = from + way * along + normal * shape.originBeforeWall;
    position.y = HeightAt(spot, shape);
    return WallPlace{spot.wall, position, engine::Quaternion::LookRotation(-normal)};
}

static bool StandsOnFloor(WallAssetTypes type) {
    return type == WallAssetTypes::puerta || type == WallAssetTypes::armario ||
           type == WallAssetTypes::cortina;
}

float WallObjectTransformController::HeightAt(const WallSpot& spot, const WallObjectShape& shape) const {
    const float height = start.position.y,
                highest = spot.wall->height - BuildMeasures::GetTopGap() - shape.size.y;
    if (engine::Camera::Main()->IsOrthographic() || StandsOnFloor(shape.type)) return height;
    const float steps = std::nearbyint((spot.position.y - gripped.y) / STEP);
    return steps == 0 || highest < BuildMeasures::GetTopGap()
               ? height
               : std::clamp(height + steps * STEP, BuildMeasures::GetTopGap(), highest);
}

}  // namespace app
