// Where a new room fits best around a home.
#pragma once

#include "app/placement/floor_plan.h"

namespace app {

// How far the outline has to move from where it lies. Then it has a wall in common with the home, before no
// window, and all of it together reaches as little far as can be.
engine::Vector3 WayToHome(FloorPlan home, const std::vector<engine::Vector3>& outline);

}  // namespace app
