// For walks over the scene tree: which entities are wanted and which groups lead to them.
#pragma once

#include <typeinfo>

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
    return engine::Cast<T>(node.GetEntity().Get());
}

// Nodes have no subclasses of their own, and a cast would take ten times as long.
template <class... Nodes>
bool IsAnyOf(const SceneNode& node) {
    return ((typeid(node) == typeid(Nodes)) || ...);
}

// Rooms, those inside others included.
inline bool EntersRooms(const SceneNode& node) {
    return IsAnyOf<SceneLocationNode, SceneLocationGroupNode>(node);
}

// And in each room this group.
template <class Group>
bool EntersRoomsAnd(const SceneNode& node) {
    return IsAnyOf<Group, SceneLocationNode, SceneLocationGroupNode>(node);
}

}  // namespace app
