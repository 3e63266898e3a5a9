// Which rooms an edit of the structure touches, and what their outlines are now.
#pragma once

#include "app/rooms/location_state.h"

namespace app {

// Looked up by room; where one comes twice, the first counts.
using LocationStates = std::vector<std::pair<engine::Ref<ILocationBehaviour>, LocationState>>;

class WallTransformationInitialiser {
public:
    // The entity's own room first, then all that share a wall or a corner with it.
    std::vector<engine::Ref<ILocationBehaviour>> AttachedLocations;
    void GetAllAdjacentLocationsOf(const Entity& currentEntity);

    // Of those rooms, each followed by the rooms inside it.
    LocationStates GetLocationCommandState() const;
};

}  // namespace app
