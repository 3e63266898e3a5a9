#include "app/editing/abilities.h"

#include "app/editing/actions/popup_menu_buttons_entity_component.h"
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
    corner.Add<PopupMenuButtonsCornerEntityComponent>();
}

void GiveWallAbilities(SceneObject& wall) {
    wall.Add<WallPickableEntityComponent>();
    wall.Add<WallMovableEntityComponent>();
    wall.Add<PopupMenuButtonsWallEntityComponent>();
}

void GiveRoomAbilities(SceneObject& room) {
    room.Add<RoomEntityPickableComponent>();
    room.Add<RoomMovableEntityComponent>();
    room.Add<PopupMenuButtonsRoomEntityComponent>();
}

void GiveFloorObjectAbilities(SceneObject& object) {
    object.Add<ObjectPickableEntityComponent>();
    object.Add<PopupMenuButtonsObjectEntityComponent>();
}

void GiveWallObjectAbilities(SceneObject& object) {
    object.Add<WallObjectPickableEntityComponent>();
    object.Add<PopupMenuButtonsObjectEntityComponent>();
}

}  // namespace app
