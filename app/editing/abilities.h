// What hands can do with each kind of entity: its components for picking and dragging it and for the buttons
// beside it. Templates and builders give them to whatever they make.
#pragma once

namespace engine {
class SceneObject;
}

namespace app {

void GiveCornerAbilities(engine::SceneObject& corner);
void GiveWallAbilities(engine::SceneObject& wall);
void GiveRoomAbilities(engine::SceneObject& room);
void GiveFloorObjectAbilities(engine::SceneObject& object);
void GiveWallObjectAbilities(engine::SceneObject& object);

}  // namespace app
