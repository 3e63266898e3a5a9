#include "app/editing/abilities.h"

#include "app/editing/picking/building_picks.h"
#include "app/editing/picking/object_picks.h"
#include "app/placement/dragging/room_movable_entity_component.h"
#include "app/placement/dragging/vertex_movable_entity_component.h"
#include "app/placement/dragging/wall_movable_entity_component.h"

namespace app {

using engine::SceneObject;

void GiveCornerAbilities(SceneObject& corner) {
    corner.Add<VertexPickableEntityComponent>();
    corner.Add<VertexMovableEntityComponent>();
}

void GiveWallAbilities(SceneObject& wall) {
    wall.Add<WallPickableEntityComponent>();
    wall.Add<WallMovableEntityComponent>();
}

void GiveRoomAbilities(SceneObject& room) {
    room.Add<RoomEntityPickableComponent>();
    room.Add<RoomMovableEntityComponent>();
}

void GiveFloorObjectAbilities(SceneObject& object) {
    object.Add<ObjectPickableEntityComponent>();
}

void GiveWallObjectAbilities(SceneObject& object) {
    object.Add<WallObjectPickableEntityComponent>();
}

}  // namespace app
