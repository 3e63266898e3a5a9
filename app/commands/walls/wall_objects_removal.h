// Takes things off walls and hangs them back.
#pragma once

#include <vector>

#include "app/commands/job_command.h"
#include "engine/object/object.h"

namespace app {

class WallEntity;
class WallObjectEntity;

// What hangs there now, with the doors and windows of the rooms behind them.
std::vector<engine::Ref<WallObjectEntity>> ObjectsOn(const std::vector<engine::Ref<WallEntity>>& walls);
// --- Also what reaches before them from the next wall ---
JobCommand MakeWallObjectsRemoval(const std::vector<engine::Ref<WallEntity>>& walls);
// Of what is too high for walls of this height. The rest moves down where it has to.
JobCommand MakeWallObjectsFit(const std::vector<engine::Ref<WallEntity>>& walls, float height);

// The wall and those back to back with it.
std::vector<engine::Ref<WallEntity>> WithMergedWalls(WallEntity& wall);

}  // namespace app
