#include "app/editing/abilities.h"

#include "app/editing/picking/building_picks.h"
#include "app/editing/picking/object_picks.h"

namespace app {

using engine::SceneObject;

void GiveCornerAbilities(SceneObject& corner) {
    corner.Add<VertexPickableEntityComponent>();
}

void GiveWallAbilities(SceneObject& wall) {
    wall.Add<WallPickableEntityComponent>();
}

void GiveRoomAbilities(SceneObject& room) {
    room.Add<RoomEntityPickableComponent>();
}

void GiveFloorObjectAbilities(SceneObject& object) {
    object.Add<ObjectPickableEntityComponent>();
}

void GiveWallObjectAbilities(SceneObject& object) {
    object.Add<WallObjectPickableEntityComponent>();
}

}  // namespace app
