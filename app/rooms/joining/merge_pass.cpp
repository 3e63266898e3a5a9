#include "app/rooms/joining/merge_pass.h"

#include <utility>

#include "app/rooms/location.h"
#include "app/rooms/location_behaviour.h"
#include "app/rooms/moldings/wall_moldings.h"
#include "app/scene/reference_list.h"
#include "app/scene/shell/wall_entity.h"

namespace app {

MergePass::~MergePass() {
    if (--depth > 0) return;
    visited.clear();
    // Only left after a failure.
    moldings.clear();
    ceilings.clear();
}

void MergePass::Finish() {
    if (depth == 1) Settle();
}

void MergePass::Settle() {
    for (const auto& room : std::exchange(ceilings, {})) {
        if (room) room->GetLocationBehaviour()->SetCeilingDependingOnWallHeight();
    }
    for (const auto& wall : std::exchange(moldings, {})) {
        if (wall && wall->GetWallMoldings()) wall->GetWallMoldings()->GenerateAllWallMoldings();
    }
}

void MergePass::UpdateMoldings(WallEntity& wall) {
    AddOnce(moldings, wall);
    if (depth == 0) Settle();
}

void MergePass::UpdateCeiling(Location& room) {
    AddOnce(ceilings, room);
    if (depth == 0) Settle();
}

bool MergePass::IsFirstVisit(WallEntity& wall) {
    return AddOnce(visited, wall);
}

}  // namespace app
