#include "app/application.h"

#include "engine/graphics/camera.h"
#include "engine/object/scene.h"

namespace app {

void Start() {
    engine::Scene::Make<engine::Camera>("Camera");
}

}  // namespace app
