/*
 * Finds what rests on what with short rays cast down from the objects, and moves, lowers or puts
 * back a whole pile with its carrier. Stacks takes one picture of the home, from which
 * CarriedObjects notes the poses of one carrier's load. Follow, ComeDown and GoBack move the
 * objects at once, while AddCommands and AddReturns only append commands to a list. AddReturns
 * compares with the poses that ComeDown has noted, so that has to run first.
 */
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

// Starts a little above the object's origin, so that a surface slightly higher than its foot is
// still met. With the length that Below gives it, a ray from an object at 0.75 covers 0.78 down to
// 0.72.
static engine::Ray DownFrom(const ObjectEntity& object) {
    return {object.Pose().Position() + Vector3::Up() * TOLERANCE, Vector3::Down()};
}

// --- Who stands on whom ---

static std::vector<const ObjectEntity*> Below(const ObjectEntity& object) {
    static const engine::LayerMask FURNITURE = engine::Layers::Mask({"Asset", "WallAsset"});
    std::array<engine::Hit, 8> buffer;
    std::vector<const ObjectEntity*> below;
    for (const engine::Hit& hit :
         engine::Physics::RaycastAll(DownFrom(object), buffer, 2 * TOLERANCE, FURNITURE)) {
        const auto* one = hit.object->GetAbove<ObjectEntity>();
        // The ray starts within the object's own reach and may hit it; nothing may count as
        // standing on itself.
        if (one && one != &object) below.push_back(one);
    }
    return below;
}

Stacks::Stacks() {
    const SceneHierarchyIterator& home = *WorldManager::Instance()->hierarchyIterator;
    for (const auto& objects : {home.GetAllFloorAssets(), home.GetAllFloorAssetsWithoutLocation()}) {
        for (ObjectEntity& object : objects) {
            const float height = object.Pose().Position().y;
            // What is this low stands on the floor or on a rug and needs no ray. A lamp just above
            // a cupboard would seem to stand on it.
            if (height <= RUG || object.HangsFromCeiling()) continue;
            if (auto below = Below(object); !below.empty())
                standing.push_back({object, height, std::move(below)});
        }
    }
    // On goes through the list only once, so a carrier has to come before what stands on it.
    std::sort(standing.begin(), standing.end(), [](auto& a, auto& b) { return a.height < b.height; });
}

std::vector<engine::Ref<ObjectEntity>> Stacks::On(const ObjectEntity& carrier) const {
    const float lowest = carrier.Pose().Position().y;
    std::vector<engine::Ref<ObjectEntity>> carried;
    std::vector<const ObjectEntity*> carriers{&carrier};
    // With a box at 0.75 on a table and a vase at 1.0 on the box, the box is found first and joins
    // the carriers, and through it the vase. What is no higher than the carrier itself is left
    // out, even if it touches one of them.
    for (const auto& [object, height, below] : standing) {
        const bool isCarried =
            height > lowest &&
            std::find_first_of(below.begin(), below.end(), carriers.begin(), carriers.end()) != below.end();
        if (!isCarried) continue;
        carried.push_back(object);
        carriers.push_back(object.Get());
    }
    return carried;
}

// --- What a carrier takes along ---

CarriedObjects::CarriedObjects(const ObjectEntity& carrier, const Stacks& stacks)
    : carrier(carrier), carrierBefore(ObjectPose::Of(carrier)) {
    for (const auto& object : stacks.On(carrier)) carried.push_back({object, ObjectPose::Of(*object), {}});
}

std::vector<engine::Ref<ObjectEntity>> CarriedObjects::All() const {
    std::vector<engine::Ref<ObjectEntity>> objects;
    for (const Carried& one : carried) objects.push_back(one.object);
    return objects;
}

// What was a pose when the carrier stood where it did.
ObjectPose CarriedObjects::AlongWithCarrier(const ObjectPose& pose) const {
    const ObjectPose now = ObjectPose::Of(*carrier);
    // The turn since then swings the offset round the carrier's origin. Without a turn, a carrier
    // gone from x 1 to x 3 takes a pose at x 1.5 to 3.5.
    const engine::Quaternion turn = now.rotation * carrierBefore.rotation.Inverse();
    return {now.position + turn * (pose.position - carrierBefore.position), turn * pose.rotation};
}

void CarriedObjects::Follow() const {
    if (!carrier) return;
    // Starts from the first poses each time, not from the last ones, so repeated calls during a
    // move don't add up.
    for (const Carried& one : carried) {
        if (one.object) AlongWithCarrier(one.before).GiveTo(*one.object);
    }
}

void CarriedObjects::ComeDown() {
    // From the lowest up, so that each finds those below it already lowered. One that finds no
    // place stays where it is, and that pose is noted too.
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
        // Both noted poses go along with the carrier, in case it stands elsewhere by now. What
        // lies 0.01 from where it came down goes back up; what someone has moved by 0.5 stays
        // there.
        const ObjectPose now = ObjectPose::Of(*one.object), below = AlongWithCarrier(one.below);
        const bool isUntouched = Vector3::Distance(now.position, below.position) < TOLERANCE &&
                                 engine::Quaternion::Angle(now.rotation, below.rotation) < DEGREES;
        if (isUntouched) AddMove(commands, *one.object, now, AlongWithCarrier(one.before));
    }
}

}  // namespace app
