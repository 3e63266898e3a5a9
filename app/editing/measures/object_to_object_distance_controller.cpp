/*
 * Draws lines in the plan from the selected object to what stands beside it. SetAssetSelected()
 * only remembers the object; OnAfterFrame() does the measuring while isEnabled is set, and again
 * only once the object's pose differs from the one last measured. Each measurement sends a thin
 * box out from every side and takes lines from a common store, whose unused rest is then hidden.
 * When the selection is cleared, the object is forgotten.
 */
#include "app/editing/measures/object_to_object_distance_controller.h"

#include <array>

#include "app/catalogue/category_words.h"
#include "app/catalogue/records/object_json.h"
#include "app/home/shell/floor_entity.h"
#include "app/placement/object_shape.h"
#include "app/ui/events/editing_events.h"

namespace app {

using engine::Layers;
using engine::Physics;
using engine::Vector3;

static constexpr float BOX_CAST_WIDTH = 0.01f, BOX_CAST_HEIGHT = 2;
static constexpr float RUG = 0.05f;  // nothing so low is in anybody's way
static constexpr float SUPPORT_REACH = 5;

void ObjectToObjectDistanceController::OnCreated() {
    SceneEvents::OnSelectionCleared.Add(this, &ObjectToObjectDistanceController::DestroyLines);
}

void ObjectToObjectDistanceController::SetAssetSelected(ObjectEntity& selectedAsset) {
    // Has to come first, as it also clears m_selectedAsset. It forgets the measured pose too, so a
    // new object in the very same pose is still measured.
    DestroyLines();
    m_selectedAsset = selectedAsset;
}

void ObjectToObjectDistanceController::HideLines() {
    // Without a measured pose the next frame draws again, if measuring is still enabled and an
    // object is selected.
    measured.reset();
    lines.Hide();
}

void ObjectToObjectDistanceController::DestroyLines() {
    m_selectedAsset = nullptr;
    HideLines();
}

void ObjectToObjectDistanceController::OnAfterFrame() {
    // Switching off only stops the measuring here; lines already drawn stay until HideLines().
    if (!isEnabled || !m_selectedAsset || !m_selectedAsset->IsActive()) return;
    const ObjectPose pose = ObjectPose::Of(*m_selectedAsset);
    if (measured == pose) return;
    measured = pose;
    Measure(*m_selectedAsset);
}

void ObjectToObjectDistanceController::Measure(ObjectEntity& object) {
    lines.BeginAgain();
    const engine::Bounds shape = OwnBounds(object);
    const FloorEntity* floor = FloorEntity::Below(object.Pose().Position() + Vector3::Up() * 0.1f);
    // Without a floor, its location or a shape no line is asked for, so HideRest() hides those of
    // the last time.
    if (floor && floor->GetLocationBehaviour() && !shape.IsEmpty()) {
        for (const Vector3 side : {Vector3::Forward(), Vector3::Right(), Vector3::Back(), Vector3::Left()})
            MeasureSide(object, side, shape);
    }
    lines.HideRest();
}

// Lines run along the axes of the plan, however the object is turned.
static Vector3 ConvertToClosestDirection(Vector3 currentDirection) {
    // The longer part wins: (0.87, 0, 0.5) becomes Right, (0.5, 0, 0.87) Forward.
    if (std::fabs(currentDirection.x) > std::fabs(currentDirection.z))
        return currentDirection.x > 0 ? Vector3::Right() : Vector3::Left();
    return currentDirection.z > 0 ? Vector3::Forward() : Vector3::Back();
}

// What decoration stands on is no neighbour.
static const ObjectEntity* SupportOf(const ObjectEntity& object) {
    if (!object.m_objectJson || !AnyContainsText(object.m_objectJson->filters.subType, "decoracion"))
        return nullptr;
    std::array<engine::Hit, 4> buffer;
    const engine::Ray downwards{object.Pose().Position() + Vector3::Up() * BOX_CAST_WIDTH, Vector3::Down()};
    for (const engine::Hit& hit :
         Physics::RaycastAll(downwards, buffer, SUPPORT_REACH, Layers::Mask({"Asset"}))) {
        // The ray starts just above the object's own origin and may meet the object itself, which
        // is passed over.
        const auto* support = hit.object->GetAbove<ObjectEntity>();
        if (support != &object) return support;
    }
    return nullptr;
}

void ObjectToObjectDistanceController::MeasureSide(ObjectEntity& object, Vector3 outwards,
                                                   const engine::Bounds& shape) {
    const engine::Transform& pose = object.Pose();
    const bool isAlongZ = outwards.z != 0;
    const Vector3 middle = shape.Center(), half = shape.Size() / 2;
    // The middle of this side, worked out in the object's own axes and then turned with it; its
    // height is that of the object's origin.
    const Vector3 face = pose.ToWorld({middle.x + outwards.x * half.x, 0, middle.z + outwards.z * half.z});
    const Vector3 direction = ConvertToClosestDirection(pose.Rotation() * outwards);
    // As wide as the side and 1 cm thick, it spans heights from 0.05 to 2.05 m above the origin,
    // so a flat rug passes beneath. It is set back by half its thickness, so that the distance it
    // travels counts from the side.
    const engine::OrientedBox box{
        face + Vector3::Up() * (BOX_CAST_HEIGHT / 2 + RUG) - direction * (BOX_CAST_WIDTH / 2),
        {isAlongZ ? half.x : BOX_CAST_WIDTH / 2, BOX_CAST_HEIGHT / 2, isAlongZ ? BOX_CAST_WIDTH / 2 : half.z},
        pose.Rotation()};

    const ObjectEntity* support = SupportOf(object);
    std::array<engine::Hit, 8> buffer;
    for (const engine::Hit& hit :
         Physics::BoxCastAll(box, direction, buffer, engine::INFINITE, Layers::Mask({"Asset"}))) {
        const auto* neighbour = hit.object->GetAbove<ObjectEntity>();
        if (neighbour == &object || neighbour == support) continue;
        // Not through walls.
        if (Physics::Raycast({hit.point, -direction}, hit.distance, Layers::Mask({"Wall"}))) return;
        // Starts straight opposite the point that was hit, not in the middle of the side: a hit
        // after 0.8 m gives a line of 0.8 m along the axis.
        return lines.Next(Owner()).Measure(hit.point - direction * hit.distance, hit.point);
    }
}

}  // namespace app
