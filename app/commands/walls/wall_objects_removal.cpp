#include "app/commands/walls/wall_objects_removal.h"

#include "app/commands/multiple_job_commands.h"
#include "app/commands/objects/entity_removal_job_command.h"
#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/objects/wall_object_entity.h"
#include "app/home/reference_list.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/shell/wall_entity.h"

namespace app {

using engine::Ref;

std::vector<Ref<WallObjectEntity>> ObjectsOn(const std::vector<Ref<WallEntity>>& walls) {
    std::vector<Ref<WallObjectEntity>> objects;
    for (const auto& wall : walls) {
        for (const auto& object : wall->GetWallAssets().GetAllAttachedWallObjects()) AddOnce(objects, object);
    }
    return objects;
}

JobCommand MakeWallObjectsRemoval(const std::vector<Ref<WallEntity>>& walls) {
    std::vector<JobCommand> removals;
    for (const auto& object : ObjectsOn(walls))
        removals.push_back(std::make_shared<EntityRemovalJobCommand>(*object));
    return std::make_shared<MultipleJobCommandsInOneJobCommand>(std::move(removals));
}

std::vector<Ref<WallEntity>> WithMergedWalls(WallEntity& wall) {
    auto walls = WallMergedEntityComponent::GetMergedWalls(wall);
    walls.insert(walls.begin(), wall);
    return walls;
}

}  // namespace app
