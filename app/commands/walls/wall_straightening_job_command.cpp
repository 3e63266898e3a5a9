/*
 * Joins walls in line throughout the home and tells the divisions in the history whether they
 * still stand. Run first looks for such walls and hands a command to TidyUp only if a room has
 * some. Execute compares the divisions before and after joining.
 */
#include "app/commands/walls/wall_straightening_job_command.h"

#include "app/commands/job_manager.h"
#include "app/commands/walls/vertex_removal_action.h"
#include "app/commands/walls/wall_divide_job_command.h"
#include "app/home/rooms/location.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/world_manager.h"

namespace app {

static BuildingSite::Rooms AllRooms() {
    return WorldManager::Instance()->hierarchyIterator->GetLocations().ToList();
}

void WallStraighteningJobCommand::Run() {
    const BuildingSite::Rooms rooms = AllRooms();
    const bool isNeeded = std::any_of(rooms.begin(), rooms.end(), [](const auto& room) {
        return HasLinearWalls(*room->GetLocationBehaviour());
    });
    if (isNeeded) JobManager::Instance()->TidyUp(std::make_shared<WallStraighteningJobCommand>());
}

void WallStraighteningJobCommand::Execute() {
    std::vector<WallDivideJobCommand*> divisions;
    for (const JobCommand& edit : JobManager::Instance()->GetUndoActions()) {
        auto* division = dynamic_cast<WallDivideJobCommand*>(edit.get());
        // Gathered before the walls are joined, because joining can change the answer of IsThere.
        if (division && division->IsThere()) divisions.push_back(division);
    }
    Change([] {
        for (const auto& room : AllRooms()) JoinLocationLinearWalls(*room->GetLocationBehaviour());
    });
    // Divisions that were gone already aren't in the list, so their isSeen stays untouched.
    for (WallDivideJobCommand* division : divisions) division->isSeen = division->IsThere();
}

}  // namespace app
