// Lets people choose a picture of a floor plan, lays it out and has them give it its scale.
#pragma once

namespace app {

void ImportFloorPlan();

}  // namespace app
