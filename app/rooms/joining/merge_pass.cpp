/*
 * Runs a merge while gathering the walls and rooms it touches, then updates each of them once. A
 * Run within another just merges and leaves the updates to the outer one.
 */
#include "app/rooms/joining/merge_pass.h"

#include <utility>

#include "app/rooms/location.h"
#include "app/rooms/location_behaviour.h"
#include "app/rooms/moldings/wall_moldings.h"
#include "app/rooms/wall_builder.h"
#include "app/scene/reference_list.h"
#include "app/scene/shell/wall_entity.h"

namespace app {

void MergePass::Run(const std::function<void()>& merge) {
    if (isRunning) return merge();
    isRunning = true;
    try {
        merge();
    } catch (...) {
        isRunning = false;
        // What a failed merge has gathered must not reach the next one.
        work = {};
        throw;
    }
    isRunning = false;
    // The list is taken out first, so anything gathered during Finish can't change the vectors it
    // is walking through.
    Finish(std::exchange(work, {}));
}

void MergePass::Finish(const Work& work) {
    for (const auto& wall : work.faces) {
        if (wall) wall->GetWallBuilder().FitWallsAtCorners();
    }
    for (const auto& room : work.ceilings) {
        if (room) room->GetLocationBehaviour()->SetCeilingDependingOnWallHeight();
    }
    for (const auto& wall : work.faces) {
        if (wall && wall->GetWallMoldings()) wall->GetWallMoldings()->GenerateAllWallMoldings();
    }
}

void MergePass::UpdateFaces(WallEntity& wall) {
    AddOnce(work.faces, wall);
}

void MergePass::UpdateCeiling(Location& room) {
    AddOnce(work.ceilings, room);
}

bool MergePass::IsFirstVisit(WallEntity& wall) {
    return AddOnce(work.visited, wall);
}

}  // namespace app
