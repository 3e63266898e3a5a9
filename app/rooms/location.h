// A room: its outline of walls, its floor and its ceiling.
#pragma once

#include "app/scene/entity.h"
#include "app/scene/scene_location_node.h"

namespace app {

class Location : public Entity {
public:
    std::shared_ptr<SceneLocationNode> _sceneLocationNode;  // made with the room and never replaced
    bool isNestedLocation = false;                          // it lies inside another room
};

}  // namespace app
