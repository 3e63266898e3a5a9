// Joins all walls of a room, and of the rooms inside it, with those of other rooms.
#pragma once

#include "app/home/rooms/merged_entity_component.h"

namespace app {

class LocationMergedEntityComponent : public MergedEntityComponent {
protected:
    void Join() override;
    void Leave() override;
};

}  // namespace app
