/*
 * Asks for a picture and, once it has come, puts it on the plan, closes the side panel, starts the
 * build mode for imports and shows the whole plan. The picture is imported before the camera is
 * told to show it.
 */
#include "app/editing/plans/import_floor_plan.h"

#include "app/ui/events/camera_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/files/file_browser.h"
#include "app/ui/hint_popup_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/floor_plan_canvas.h"

namespace app {

static void LayOut(const engine::Shared<engine::Texture>& picture) {
    HintPopupController& hints = *HintPopupController::Instance();
    // Without a picture people get a refusal, and plan, panel and mode stay as they are.
    if (!picture) return hints.ShowHintPopupLocation("HINT_15", HintPopupController::Kind::Refusal);
    FloorPlanCanvas::Instance()->Import(picture);
    UIEvents::Trigger_AnimClosePanel(PanelContainer::SIDE);
    UIEvents::Trigger_SetBuildMode(true, true, false);
    hints.ShowHintPopupLocation("HINT_07");
    SceneCameraManager::mainCamera->Get<SceneCameraManager>()->ShowWholePlan();
}

void ImportFloorPlan() {
    FileBrowserFactory::Instance().GetMediaFromFileBrowser(LayOut);
}

}  // namespace app
