#include "app/application.h"

#include "app/core/fps_limiter.h"
#include "app/core/game_manager.h"
#include "app/core/world_manager.h"
#include "app/net/close_browser_tab_android.h"
#include "app/net/web_api.h"
#include "app/ui/interface.h"
#include "app/view/orbit_camera_controller.h"
#include "app/view/scene_camera_manager.h"
#include "app/view/scenery.h"

namespace app {

void Start() {
    MakeInterface();
    WorldManager& world = *WorldManager::Instance();
    world.CreateSceneHierarchy();
    world.Owner().Add<CloseBrowserTabAndroid>();
    SceneCameraManager& camera = MakeScenery();
    camera.SetMode(camera.orbitController.get(), false, false);

    engine::SceneObject& core = engine::Scene::Create("Core");
    core.Add<FPSLimiter>();
    core.Add<WebApi>();
    core.Add<GameManager>().sceneCameraManager = camera;
}

}  // namespace app
