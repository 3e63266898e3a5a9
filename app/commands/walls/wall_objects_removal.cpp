/*
 * Finds the objects that hang on walls or reach before them, and builds commands that remove them
 * or move them lower. ObjectsBefore gathers the objects for both builders, which only return a
 * combined command: nothing changes until the caller executes it. WithMergedWalls gives callers
 * the list of walls to pass in.
 */
#include "app/commands/walls/wall_objects_removal.h"

#include "app/commands/multiple_job_commands.h"
#include "app/commands/objects/entity_removal_job_command.h"
#include "app/commands/objects/object_3d_transformation_job_command.h"
#include "app/commands/objects/wall_object_3d_transformation_job_command.h"
#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/objects/wall_object_entity.h"
#include "app/home/reference_list.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/utils_walls.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/placement/wall_object_shape.h"

namespace app {

using engine::Ref;
using engine::Vector3;

// That allows an angle of about 0.8 degrees.
static constexpr float IN_LINE = 0.9999f;  // the least cosine between walls that were one
static constexpr float SAME_LINE = 0.01f;  // the most metres between their middles
static constexpr float TOUCHING = 0.01f;   // an object that ends where the wall begins isn't before it

std::vector<Ref<WallObjectEntity>> ObjectsOn(const std::vector<Ref<WallEntity>>& walls) {
    std::vector<Ref<WallObjectEntity>> objects;
    for (const auto& wall : walls) {
        // AddOnce keeps an object that several walls report from being listed, and later removed
        // or moved, twice.
        for (const auto& object : wall->GetWallAssets().GetAllAttachedWallObjects()) AddOnce(objects, object);
    }
    return objects;
}

// Although it belongs to the next wall: a room behind them may have divided what was one.
static bool ReachesBefore(const WallEntity& wall, const WallObjectEntity& object) {
    const WallEntity& own = *object.m_attachedWall;
    const Vector3 start = wall.m_startVertex->GetPosition(), end = wall.m_endVertex->GetPosition();
    const Vector3 place = object.Pose().Position(), way = own.GetWallDirection();
    // How far the two walls lie apart, measured across the object's own wall.
    const float aside = Vector3::Dot(start - own.m_startVertex->GetPosition(), own.GetWallNormal());
    // Both ends of the wall as distances from the object's middle along its own wall. Sorting them
    // makes the test below independent of which way the wall runs.
    const auto [from, to] = std::minmax({Vector3::Dot(start - place, way), Vector3::Dot(end - place, way)});
    // An object 1 m wide reaches 0.49 m to each side. A wall from 0.3 to 2.3 m is reached, since
    // 0.3 < 0.49, but one that begins at 0.5 m is only touched.
    const float reach = WallObjectShape(object).size.x / 2 - TOUCHING;
    return Utils::AreWallsInSameDirection(wall, own, IN_LINE) && std::fabs(aside) < SAME_LINE &&
           from < reach && to > -reach;
}

static std::vector<Ref<WallObjectEntity>> ObjectsBefore(const std::vector<Ref<WallEntity>>& walls) {
    auto objects = ObjectsOn(walls);
    for (const auto& wall : walls) {
        // The other candidates come from all walls of the same room, and ReachesBefore picks among
        // them.
        for (const auto& object : ObjectsOn(wall->GetLocationBehaviour()->GetWallList())) {
            if (ReachesBefore(*wall, *object)) AddOnce(objects, object);
        }
    }
    return objects;
}

JobCommand MakeWallObjectsRemoval(const std::vector<Ref<WallEntity>>& walls) {
    std::vector<JobCommand> removals;
    for (const auto& object : ObjectsBefore(walls))
        removals.push_back(std::make_shared<EntityRemovalJobCommand>(*object));
    return std::make_shared<MultipleJobCommandsInOneJobCommand>(std::move(removals));
}

JobCommand MakeWallObjectsFit(const std::vector<Ref<WallEntity>>& walls, float height) {
    const Stacks stacks;
    std::vector<JobCommand> moves, removals;
    for (const auto& object : ObjectsBefore(walls)) {
        // Without a value there is no place for the object below this height, so it has to go.
        const auto position = WallAssets::PlaceBelow(height, *object);
        if (!position) {
            removals.push_back(std::make_shared<EntityRemovalJobCommand>(*object));
            continue;
        }
        const WallPlace before = WallPlace::Of(*object);
        // What fits where it is needs no command, and neither does what it carries.
        if (*position == before.position) continue;
        const WallPlace lower{before.wall, *position, before.rotation};
        moves.push_back(std::make_shared<WallObject3dTransformationJobCommand>(*object, before, lower));
        for (const auto& carried : stacks.On(*object)) {
            const ObjectPose pose = ObjectPose::Of(*carried);
            // Carried things move by the same offset as their shelf. If that goes from 1.5 to 1.2
            // m, a vase at 1.6 m comes to 1.3 m.
            const ObjectPose along{pose.position + *position - before.position, pose.rotation};
            moves.push_back(std::make_shared<Object3dTransformationJobCommand>(*carried, pose, along));
        }
    }
    // First: what a higher thing carried may come down onto them.
    moves.insert(moves.end(), removals.begin(), removals.end());
    return std::make_shared<MultipleJobCommandsInOneJobCommand>(std::move(moves));
}

std::vector<Ref<WallEntity>> WithMergedWalls(WallEntity& wall) {
    auto walls = WallMergedEntityComponent::GetMergedWalls(wall);
    // The wall itself comes first, before those merged with it.
    walls.insert(walls.begin(), wall);
    return walls;
}

}  // namespace app
