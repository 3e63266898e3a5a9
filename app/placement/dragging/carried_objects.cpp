/*
 * Finds what rests on a piece of furniture, directly or on top of something else that does, and
 * moves it along. The search runs once, in the constructor, which also notes all poses, so it has
 * to happen before the furniture moves. Follow then derives new poses from the noted ones, and
 * AddCommands pairs each old pose with the present one, so it belongs after the last Follow.
 */
#include "app/placement/dragging/carried_objects.h"

#include <algorithm>

#include "app/catalogue/category_words.h"
#include "app/catalogue/records/object_json.h"
#include "app/commands/objects/object_3d_transformation_job_command.h"
#include "app/scene/objects/object_entity.h"
#include "app/world_manager.h"
#include "engine/physics/physics.h"

namespace app {

using engine::Vector3;

static constexpr float TOLERANCE = 0.03f;  // between what stands and what it stands on

static bool StandsOnAny(const ObjectEntity& object, const std::vector<const ObjectEntity*>& carriers) {
    static const engine::LayerMask FURNITURE = engine::Layers::Mask({"Asset"});
    std::array<engine::Hit, 8> buffer;
    // Starts 3 cm above the object's origin and reaches 3 cm below it, so a small gap or overlap
    // still counts as standing.
    const engine::Ray down{object.Pose().Position() + Vector3::Up() * TOLERANCE, Vector3::Down()};
    const auto hits = engine::Physics::RaycastAll(down, buffer, 2 * TOLERANCE, FURNITURE);
    return std::any_of(hits.begin(), hits.end(), [&](const engine::Hit& hit) {
        const auto* below = hit.object->GetAbove<ObjectEntity>();
        // The ray can also meet the object itself, which must not carry itself.
        return below != &object && std::find(carriers.begin(), carriers.end(), below) != carriers.end();
    });
}

CarriedObjects::CarriedObjects(const ObjectEntity& furniture)
    : furniture(furniture), furnitureBefore(ObjectPose::Of(furniture)) {
    // Decoration goes onto whatever is below the hand, which could be what it carries.
    if (furniture.m_objectJson && HasAnyWord(furniture.m_objectJson->filters.subType, {"decoracion"})) return;
    const SceneHierarchyIterator& home = *WorldManager::Instance()->hierarchyIterator;
    std::vector<engine::Ref<ObjectEntity>> above;
    for (const auto& objects : {home.GetAllFloorAssets(), home.GetAllFloorAssetsWithoutLocation()}) {
        for (ObjectEntity& object : objects) {
            if (object.Pose().Position().y > furnitureBefore.position.y + TOLERANCE) above.push_back(object);
        }
    }
    const auto height = [](const auto& object) { return object->Pose().Position().y; };
    // From the bottom up, one pass is enough for stacks: a tray on the table becomes a carrier
    // before the cup on it is asked.
    std::sort(above.begin(), above.end(), [&](auto& a, auto& b) { return height(a) < height(b); });
    std::vector<const ObjectEntity*> carriers{&furniture};
    for (const auto& object : above) {
        if (!StandsOnAny(*object, carriers)) continue;
        all.push_back({object, ObjectPose::Of(*object)});
        carriers.push_back(object.Get());
    }
}

void CarriedObjects::Follow() const {
    if (!furniture) return;
    const ObjectPose now = ObjectPose::Of(*furniture);
    // The turn since the start, not since the last step.
    const engine::Quaternion turn = now.rotation * furnitureBefore.rotation.Inverse();
    for (const auto& [object, before] : all) {
        if (!object) continue;
        // Worked out from the noted poses each time, so repeated calls don't add up rounding
        // errors. The offset from the furniture is turned too, which makes things circle around
        // its origin.
        ObjectPose{now.position + turn * (before.position - furnitureBefore.position), turn * before.rotation}
            .GiveTo(*object);
    }
}

void CarriedObjects::AddCommands(std::vector<JobCommand>& commands) const {
    for (const auto& [object, before] : all) {
        if (object)
            commands.push_back(
                std::make_shared<Object3dTransformationJobCommand>(*object, before, ObjectPose::Of(*object)));
    }
}

}  // namespace app
