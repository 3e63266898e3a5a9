// Which rooms an edit of the structure touches.
#pragma once

#include <vector>

#include "app/home/entity.h"

namespace app {

class WallTransformationInitialiser {
public:
    // The entity's own room first, then all that share a wall or a corner with it.
    std::vector<engine::Ref<ILocationBehaviour>> AttachedLocations;
    void GetAllAdjacentLocationsOf(const Entity& currentEntity);
};

}  // namespace app
