/*
 * Builds the whole scene in one pass: the interface under a loading cover, the world, the scenery
 * with its camera, the core services, then a canvas for each bar and overlay. Start only sets
 * things up; what it has added goes on by itself in the engine's frames. The order counts where
 * later parts use earlier ones, as GameManager does with the camera. ShowScene, started last,
 * keeps that camera from drawing until the cover has gone.
 */
#include "app/application.h"

#include "app/commerce/buy_cart.h"
#include "app/commerce/usage_reports.h"
#include "app/core/fps_limiter.h"
#include "app/editing/edition_manager.h"
#include "app/editing/plans/build_mode_ui.h"
#include "app/editing/plans/measurements_controller.h"
#include "app/frame/bars/tools_bar_manager.h"
#include "app/frame/bars/top_panel_manager.h"
#include "app/frame/views/camera_shutter_effect.h"
#include "app/frame/views/show_360_mode_ui.h"
#include "app/frame/walk/walk_mode_ui.h"
#include "app/game_manager.h"
#include "app/home/world_manager.h"
#include "app/interface.h"
#include "app/net/close_browser_tab_android.h"
#include "app/net/web_api.h"
#include "app/projects/save_and_load_manager.h"
#include "app/render/viewing/image_360_viewer_mode_ui.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/layers.h"
#include "app/ui/loading.h"
#include "app/ui/popups/popup_manager.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/scenery.h"
#include "engine/graphics/camera.h"
#include "engine/ui/canvas.h"

namespace app {

// The first picture takes a slow computer a moment, so it waits until people have something to read, and
// doesn't hold up what they wait for.
static engine::Routine ShowScene(engine::Ref<engine::Camera> camera) {
    camera->SetDrawing(false);
    do {
        co_await engine::Until([] { return !Loading::isCovering; });
        if (!PopupManager::isAnyPopupOpened) break;  // they look at the scene already
        // The cover may come back during this half second, for instance when one popup leads to
        // more loading. Then the loop waits for it to go again instead of drawing under it.
        co_await engine::RealSeconds(0.5);
    } while (Loading::isCovering);
    camera->SetDrawing(true);
}

void Start() {
    MakeInterface();
    // ShowScene relies on this cover: without it, its first wait would be over at once.
    UIEvents::Trigger_ShowLoading(1, 1, true);  // until there is something to see
    EditionManager::Instance();                 // gives what is built its abilities
    WorldManager& world = *WorldManager::Instance();
    world.CreateSceneHierarchy();
    world.Owner().Add<CloseBrowserTabAndroid>();
    SceneCameraManager& camera = MakeScenery();
    camera.SetMode(camera.orbitController.get(), false, false);

    engine::SceneObject& core = engine::Scene::Create("Core");
    core.Add<FPSLimiter>();
    core.Add<WebApi>();
    auto& manager = core.Add<GameManager>();
    // Others reach the camera through GameManager's instance, so it is handed over here by hand.
    manager.sceneCameraManager = camera;
    engine::Canvas::Make("Bars", Layers::BARS).Add<ToolsBarManager>();
    // These hear of every change from now on.
    SaveAndLoadManager::Instance();
    BuyCart::Instance();
    UsageReports::Instance();
    engine::Canvas::Make("Building", Layers::BARS).Add<BuildModeUI>();
    engine::Canvas::Make("Walk", Layers::BARS).Add<WalkModeUI>();
    engine::Canvas::Make("Presentation", Layers::BARS).Add<Show360ModeUI>();
    engine::Canvas::Make("Panorama", Layers::BARS).Add<Image360ViewerModeUI>();
    engine::Canvas::Make("Shutter", Layers::HINT).Add<CameraShutterEffect>();
    engine::Canvas::Make("Rulers", Layers::RULERS).Add<MeasurementsController>();
    engine::Canvas::Make("Menu", Layers::MENU).Add<TopPanelManager>();
    // Runs as a routine of the manager, so Start returns without waiting for the cover to go.
    manager.StartRoutine(ShowScene(*camera.Get<engine::Camera>()));
}

}  // namespace app
