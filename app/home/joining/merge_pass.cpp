/*
 * Runs a merge and puts off the work that several walls would otherwise repeat. While Run is under
 * way, walls and rooms are gathered once each; when the outermost merge returns, Finish fits the
 * walls at their corners, then sets ceilings and last generates mouldings.
 */
#include "app/home/joining/merge_pass.h"

#include <utility>

#include "app/home/moldings/wall_moldings.h"
#include "app/home/reference_list.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/wall_builder.h"
#include "app/home/shell/wall_entity.h"

namespace app {

void MergePass::Run(const std::function<void()>& merge) {
    if (isRunning) return merge();
    isRunning = true;
    try {
        merge();
    } catch (...) {
        isRunning = false;
        // A failed merge drops what it gathered, or the next one would take its visited walls for
        // its own.
        work = {};
        throw;
    }
    isRunning = false;
    // The flag is cleared and the list emptied first, so a merge started by the finishing work is
    // a pass of its own and doesn't change the lists being walked.
    Finish(std::exchange(work, {}));
}

void MergePass::Finish(const Work& work) {
    WallBuilder::FitWallsAtCornersOf(work.faces);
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
