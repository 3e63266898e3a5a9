#include "app/editing/abilities.h"

#include "app/editing/actions/popup_menu_buttons_entity_component.h"
#include "app/editing/dragging/room_movable_entity_component.h"
#include "app/editing/dragging/vertex_movable_entity_component.h"
#include "app/editing/dragging/wall_movable_entity_component.h"
#include "app/editing/picking/building_picks.h"
#include "app/editing/picking/object_picks.h"
#include "app/home/objects/wall_object_entity.h"
#include "app/home/rooms/location.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"

namespace app {

template <class... Abilities>
static void Give(Entity& entity) {
    (entity.Owner().Add<Abilities>(), ...);
}

void GiveAbilities(Entity& entity) {
    if (dynamic_cast<VertexEntity*>(&entity)) {
        Give<VertexPickableEntityComponent, VertexMovableEntityComponent,
             PopupMenuButtonsCornerEntityComponent>(entity);
    } else if (dynamic_cast<WallEntity*>(&entity)) {
        Give<WallPickableEntityComponent, WallMovableEntityComponent, PopupMenuButtonsWallEntityComponent>(
            entity);
    } else if (dynamic_cast<Location*>(&entity)) {
        Give<RoomEntityPickableComponent, RoomMovableEntityComponent, PopupMenuButtonsRoomEntityComponent>(
            entity);
    } else if (dynamic_cast<WallObjectEntity*>(&entity)) {
        Give<WallObjectPickableEntityComponent, PopupMenuButtonsObjectEntityComponent>(entity);
    } else if (dynamic_cast<ObjectEntity*>(&entity)) {
        Give<ObjectPickableEntityComponent, PopupMenuButtonsObjectEntityComponent>(entity);
    }
}

}  // namespace app
