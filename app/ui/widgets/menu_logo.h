#pragma once

namespace engine {
class SceneObject;
}

namespace app {

// The product's logo, or the edition's.
void AddMenuLogo(engine::SceneObject& parent);

}  // namespace app
