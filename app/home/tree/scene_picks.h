// For walks over the scene tree: which entities are wanted and which groups lead to them.
#pragma once

#include "app/home/objects/object_3d_entity.h"
#include "app/home/objects/vexa_cube_entity.h"
#include "app/home/objects/wall_object_3d_entity.h"
#include "app/home/rooms/location.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/tree/scene_location_node.h"

namespace app {

template <class T>
T* Pick(const SceneNode& node) {
    return dynamic_cast<T*>(node.GetEntity().Get());
}

// Rooms, those inside others included.
inline bool EntersRooms(const SceneNode& node) {
    return dynamic_cast<const SceneLocationNode*>(&node) ||
           dynamic_cast<const SceneLocationGroupNode*>(&node);
}

// And in each room this group.
template <class Group>
bool EntersRoomsAnd(const SceneNode& node) {
    return dynamic_cast<const Group*>(&node) || EntersRooms(node);
}

}  // namespace app
