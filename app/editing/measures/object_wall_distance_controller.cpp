/*
 * Measures from a selected object to the walls of the room whose floor lies below it and draws one
 * plan line per wall that can be measured. Choosing an object stores it and measures at once;
 * after that, each frame compares its pose with the one last measured and draws anew only when
 * they differ. A pass starts planLines again, lets each wall take a line or none, and hides what
 * is left over. When the selection is cleared, both the object and its lines are dropped.
 */
#include "app/editing/measures/object_wall_distance_controller.h"

#include "app/catalogue/category_words.h"
#include "app/catalogue/records/object_json.h"
#include "app/editing/dragging/object_collision_controller.h"
#include "app/editing/dragging/object_transform_controller.h"
#include "app/home/objects/object_entity.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/ui/events/editing_events.h"
#include "engine/physics/collider.h"

namespace app {

using engine::Vector3;

static constexpr float PROBE = 0.1f;           // how far above or below its place an object is measured
static constexpr float TOUCHING = 0.015f;      // a baseboard still fits between
static constexpr float FACE_TO_CORE = 0.005f;  // what rays hit lies behind the wall's face
static constexpr float FAR_OUT = 100;          // from there, what reaches out farthest is nearest

// --- Objects on floors ---

void ObjectWallDistanceController::OnCreated() {
    SceneEvents::OnSelectionCleared.Add(this, &ObjectWallDistanceController::DeleteLines);
}

void ObjectWallDistanceController::SetAssetDistances(ObjectEntity& object) {
    // This has to come before the assignment, because DeleteLines also clears selectedEntity. The
    // object is remembered even while isEnabled is false.
    DeleteLines();
    selectedEntity = object;
    if (isEnabled) SetAssetDistances();
}

void ObjectWallDistanceController::SetAssetDistances() {
    if (selectedEntity) CalculateFloorDistances(*selectedEntity);
}

void ObjectWallDistanceController::OnAfterFrame() {
    if (!isEnabled || !selectedEntity || !selectedEntity->IsActive()) return;
    if (measured != ObjectPose::Of(*selectedEntity)) SetAssetDistances();
}

void ObjectWallDistanceController::CalculateFloorDistances(ObjectEntity& object) {
    // Noted before any check, so that an object that can't be measured where it stands isn't tried
    // again every frame, but only once its pose changes.
    measured = ObjectPose::Of(object);
    planLines.BeginAgain();
    const FloorEntity* floor = FloorEntity::Below(measured.position + Vector3::Up() * PROBE);
    // MeasureToWall uses the collider without asking, so it must be checked here. When one of
    // these conditions fails, no line is taken and HideRest clears away those of the former pose.
    const bool isFree = floor && object.m_meshCollider && ObjectCollisionController::CanPlace(object);
    if (isFree && floor->GetLocationBehaviour()) {
        for (const auto& wall : floor->GetLocationBehaviour()->GetWallList()) MeasureToWall(object, *wall);
    }
    planLines.HideRest();
}

// Takes the object's point that is nearest to the wall, casts a level ray from it at right angles
// to the wall and draws what the ray finds. Each early return comes before a line is taken, so a
// wall that is skipped uses none up.
void ObjectWallDistanceController::MeasureToWall(ObjectEntity& object, const WallEntity& wall) {
    if (!wall.IsWallCompleted()) return;
    const bool hangs =
        object.m_objectJson && (AnyContainsText(object.m_objectJson->filters.subType, "iluminacion") ||
                                AnyContainsText(object.m_objectJson->filters.subType, "ventiladores"));
    // Lamps and fans are measured below their place, everything else above it: with y at 2.4 a
    // lamp is measured at 2.3, and a chair with y at 0 at 0.1.
    const float height = measured.position.y + (hangs ? -PROBE : PROBE);
    const Vector3 start = wall.m_startVertex->GetPosition(), direction = wall.GetWallDirection();
    const auto footOf = [&](Vector3 point) {
        // Projects the point onto the endless line through the wall, which needs a direction of
        // length 1. With start (0, 0, 0) and direction (1, 0, 0), the point (2, 0, 3) has its foot
        // at x 2, z 0. Whether that lies between the wall's ends is checked further down.
        const Vector3 foot = start + direction * Vector3::Dot(direction, point - start);
        return Vector3{foot.x, height, foot.z};
    };
    Vector3 opposite = footOf(measured.position);
    const Vector3 outwards = opposite - Vector3{measured.position.x, height, measured.position.z};
    // Tops of tables reach out farther than their legs.
    opposite.y = object.m_meshCollider->ClosestPoint(opposite + outwards.Normalized() * FAR_OUT).y;
    // Searched at the height where the object reaches out farthest, then put back to the measuring
    // height. So the line starts below the edge of a table's top and still runs level.
    Vector3 nearest = object.m_meshCollider->ClosestPoint(opposite);
    nearest.y = height;
    const Vector3 foot = footOf(nearest), way = foot - nearest;
    // The foot must lie strictly between the corners: for a wall 4 long, -0.3, 4 and 4.2 are all
    // left out.
    const float along = Vector3::Dot(direction, foot - start);
    const float full = Vector3::Distance(wall.m_endVertex->GetPosition(), start);
    if (along <= 0 || along >= full) return;

    static const engine::LayerMask WALLS = engine::Layers::Mask({"Wall"});
    const auto hit = engine::Physics::Raycast({nearest, way.Normalized()}, way.Length(), WALLS);
    const auto* first = hit ? hit->object->GetAbove<WallEntity>() : nullptr;
    // Behind another wall of the room nothing is measured; one of a room inside it is measured itself.
    if (first && first != &wall && first->GetLocationBehaviour() == wall.GetLocationBehaviour()) return;
    // A ray that hits gives the distance itself; otherwise half a wall's width is taken off the
    // way to its middle line. A hit at 1.455 gives 1.45, and so does a way of 1.5 without a hit
    // when walls are 0.1 wide.
    const float distance = hit ? hit->distance - FACE_TO_CORE : way.Length() - BuildMeasures::GetWidth() / 2;
    MeasuringLine& line = planLines.Next(Owner());
    line.MakeWayFor(ObjectTransformController::Instance()->Handle());
    // Only the length handed over is rounded down to 0, as for a gap of 0.012; the line's end
    // stays where it was measured.
    line.Measure(nearest, nearest + way.Normalized() * distance, distance < TOUCHING ? 0 : distance);
}

// --- All lines ---

void ObjectWallDistanceController::HideLines() {
    // selectedEntity is kept here, so the plan lines come back as soon as the object's pose
    // changes or SetAssetDistances is called. DeleteLines is what ends the measuring.
    planLines.Hide();
    aroundLines.Hide();
}

void ObjectWallDistanceController::DeleteLines() {
    selectedEntity = nullptr;
    HideLines();
}

}  // namespace app
