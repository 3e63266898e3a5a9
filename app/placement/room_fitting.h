// Where a new room fits, and where best.
#pragma once

#include "app/placement/floor_plan.h"

namespace app {

// Whether it may be built where it lies.
bool FitsIntoHome(FloorPlan home, const std::vector<engine::Vector3>& outline);
// How far the outline has to move from where it lies. Then it has a wall in common with the home, before no
// window, and all of it together reaches as little far as can be.
engine::Vector3 WayToHome(FloorPlan home, const std::vector<engine::Vector3>& outline);

}  // namespace app
