// What rooms are copied from: an inactive object with the sign that shows the room's size in the plan, and
// the probe that catches its light.
#pragma once

namespace engine {
class SceneObject;
}

namespace app {

engine::SceneObject& MakeLocationTemplate(engine::SceneObject& parent);

}  // namespace app
