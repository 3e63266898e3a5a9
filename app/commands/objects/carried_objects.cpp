#include "app/commands/objects/carried_objects.h"

#include <algorithm>

#include "app/commands/objects/object_3d_transformation_job_command.h"
#include "app/home/objects/object_entity.h"
#include "app/home/world_manager.h"
#include "app/placement/resting_place.h"
#include "engine/physics/physics.h"

namespace app {

using engine::Vector3;

static constexpr float TOLERANCE = 0.03f;  // between what stands and what it stands on
static constexpr float RUG = 0.03f;        // nothing so low carries anything

static engine::Ray DownFrom(const ObjectEntity& object) {
    return {object.Pose().Position() + Vector3::Up() * TOLERANCE, Vector3::Down()};
}

static bool StandsOnAny(const ObjectEntity& object, const std::vector<const ObjectEntity*>& carriers) {
    static const engine::LayerMask FURNITURE = engine::Layers::Mask({"Asset", "WallAsset"});
    std::array<engine::Hit, 8> buffer;
    const auto hits = engine::Physics::RaycastAll(DownFrom(object), buffer, 2 * TOLERANCE, FURNITURE);
    return std::any_of(hits.begin(), hits.end(), [&](const engine::Hit& hit) {
        const auto* below = hit.object->GetAbove<ObjectEntity>();
        return below != &object && std::find(carriers.begin(), carriers.end(), below) != carriers.end();
    });
}

CarriedObjects::CarriedObjects(const ObjectEntity& carrier)
    : carrier(carrier), carrierBefore(ObjectPose::Of(carrier)) {
    const SceneHierarchyIterator& home = *WorldManager::Instance()->hierarchyIterator;
    const float lowest = std::max(carrierBefore.position.y, RUG);
    std::vector<engine::Ref<ObjectEntity>> above;
    for (const auto& objects : {home.GetAllFloorAssets(), home.GetAllFloorAssetsWithoutLocation()}) {
        for (ObjectEntity& object : objects) {
            if (object.Pose().Position().y > lowest && !object.HangsFromCeiling()) above.push_back(object);
        }
    }
    const auto height = [](const auto& object) { return object->Pose().Position().y; };
    std::sort(above.begin(), above.end(), [&](auto& a, auto& b) { return height(a) < height(b); });
    std::vector<const ObjectEntity*> carriers{&carrier};
    for (const auto& object : above) {
        if (!StandsOnAny(*object, carriers)) continue;
        carried.push_back({object, ObjectPose::Of(*object), {}});
        carriers.push_back(object.Get());
    }
}

std::vector<engine::Ref<ObjectEntity>> CarriedObjects::All() const {
    std::vector<engine::Ref<ObjectEntity>> objects;
    for (const Carried& one : carried) objects.push_back(one.object);
    return objects;
}

// What was a pose when the carrier stood where it did.
ObjectPose CarriedObjects::AlongWithCarrier(const ObjectPose& pose) const {
    const ObjectPose now = ObjectPose::Of(*carrier);
    const engine::Quaternion turn = now.rotation * carrierBefore.rotation.Inverse();
    return {now.position + turn * (pose.position - carrierBefore.position), turn * pose.rotation};
}

void CarriedObjects::Follow() const {
    if (!carrier) return;
    for (const Carried& one : carried) {
        if (one.object) AlongWithCarrier(one.before).GiveTo(*one.object);
    }
}

void CarriedObjects::ComeDown() {
    for (Carried& one : carried) {
        if (!one.object) continue;
        if (const auto place = RestingPlace::OnFurniture(DownFrom(*one.object), {&one.object, 1}))
            one.object->Pose().SetPosition(*place);
        one.below = ObjectPose::Of(*one.object);
    }
}

void CarriedObjects::GoBack() const {
    for (const Carried& one : carried) {
        if (one.object) one.before.GiveTo(*one.object);
    }
}

static void AddMove(std::vector<JobCommand>& commands, ObjectEntity& object, const ObjectPose& from,
                    const ObjectPose& to) {
    commands.push_back(std::make_shared<Object3dTransformationJobCommand>(object, from, to));
}

void CarriedObjects::AddCommands(std::vector<JobCommand>& commands) const {
    for (const Carried& one : carried) {
        if (one.object) AddMove(commands, *one.object, one.before, ObjectPose::Of(*one.object));
    }
}

void CarriedObjects::AddReturns(std::vector<JobCommand>& commands) const {
    constexpr float DEGREES = 0.5f;
    if (!carrier) return;
    for (const Carried& one : carried) {
        if (!one.object || !one.object->IsActive()) continue;
        const ObjectPose now = ObjectPose::Of(*one.object), below = AlongWithCarrier(one.below);
        const bool isUntouched = Vector3::Distance(now.position, below.position) < TOLERANCE &&
                                 engine::Quaternion::Angle(now.rotation, below.rotation) < DEGREES;
        if (isUntouched) AddMove(commands, *one.object, now, AlongWithCarrier(one.before));
    }
}

}  // namespace app
