#include "app/commands/walls/wall_objects_removal.h"

#include "app/commands/multiple_job_commands.h"
#include "app/commands/objects/entity_removal_job_command.h"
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

static constexpr float IN_LINE = 0.9999f;  // the least cosine between walls that were one
static constexpr float SAME_LINE = 0.01f;  // the most metres between their middles
static constexpr float TOUCHING = 0.01f;   // an object that ends where the wall begins isn't before it

std::vector<Ref<WallObjectEntity>> ObjectsOn(const std::vector<Ref<WallEntity>>& walls) {
    std::vector<Ref<WallObjectEntity>> objects;
    for (const auto& wall : walls) {
        for (const auto& object : wall->GetWallAssets().GetAllAttachedWallObjects()) AddOnce(objects, object);
    }
    return objects;
}

// Although it belongs to the next wall: a room behind them may have divided what was one.
static bool ReachesBefore(const WallEntity& wall, const WallObjectEntity& object) {
    const WallEntity& own = *object.m_attachedWall;
    const Vector3 start = wall.m_startVertex->GetPosition(), end = wall.m_endVertex->GetPosition();
    const Vector3 place = object.Pose().Position(), way = own.GetWallDirection();
    const float aside = Vector3::Dot(start - own.m_startVertex->GetPosition(), own.GetWallNormal());
    const auto [from, to] = std::minmax({Vector3::Dot(start - place, way), Vector3::Dot(end - place, way)});
    const float reach = WallObjectShape(object).size.x / 2 - TOUCHING;
    return Utils::AreWallsInSameDirection(wall, own, IN_LINE) && std::fabs(aside) < SAME_LINE &&
           from < reach && to > -reach;
}

JobCommand MakeWallObjectsRemoval(const std::vector<Ref<WallEntity>>& walls) {
    auto objects = ObjectsOn(walls);
    for (const auto& wall : walls) {
        for (const auto& object : ObjectsOn(wall->GetLocationBehaviour()->GetWallList())) {
            if (ReachesBefore(*wall, *object)) AddOnce(objects, object);
        }
    }
    std::vector<JobCommand> removals;
    for (const auto& object : objects) removals.push_back(std::make_shared<EntityRemovalJobCommand>(*object));
    return std::make_shared<MultipleJobCommandsInOneJobCommand>(std::move(removals));
}

std::vector<Ref<WallEntity>> WithMergedWalls(WallEntity& wall) {
    auto walls = WallMergedEntityComponent::GetMergedWalls(wall);
    walls.insert(walls.begin(), wall);
    return walls;
}

}  // namespace app
