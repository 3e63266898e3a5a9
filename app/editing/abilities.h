// What hands can do with an entity: its components for picking and dragging it and for the buttons beside it.
#pragma once

namespace app {

class Entity;

void GiveAbilities(Entity& entity);

}  // namespace app
