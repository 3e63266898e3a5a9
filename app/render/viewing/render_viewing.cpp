/*
 * Opens the viewer that suits a render and brings the picture to it. OpenViewer turns the camera
 * to the panorama or opens the popup, then looks up the RenderControls in the scene. Fetch waits
 * for the picture and gives it to Show, which raises the event of the viewer concerned. The
 * reference to the controls goes along with each request, so a late answer can tell whether its
 * viewer is still open.
 */
#include "app/render/viewing/render_viewing.h"

#include "app/core/texts/localization_helper.h"
#include "app/render/render_events.h"
#include "app/render/render_manager.h"
#include "app/render/viewing/render_controls.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/popups/ask.h"
#include "app/view/cameras/image_360_viewer_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"

namespace app {

using Render = std::shared_ptr<RenderButtonJson>;
using Viewer = engine::Ref<RenderControls>;  // nobody when it was left

static bool IsPanorama(const Render& render) {
    return render->renderImageType == RenderImageType::image360;
}

static bool IsOpen(const Viewer& viewer) {
    return viewer && viewer->IsActive();
}

// isNew matters just to the popup: false keeps the size at which people are looking at the
// picture. A panorama has no such size.
static void Show(const Render& render, const engine::Shared<engine::Texture>& picture, bool isNew = true) {
    IsPanorama(render) ? UIEvents::Trigger_SetImage360ViewerTexture360(picture, render->Title())
                       : UIEvents::OnPopupImageSetImage.Raise(picture, render->Title(), isNew);
}

static void Fetch(const Render& render, const Viewer& viewer) {
    // Both lambdas outlive this call, so they hold copies of the render and the viewer, not
    // references to the parameters.
    const auto show = [render, viewer](const RenderPicture& picture) {
        if (!IsOpen(viewer)) return;
        Show(render, picture.texture);
        if (!picture.adjuster) return;
        // The picture must have been shown as new before this. SetAdjuster shows an adjusted one
        // at once with isNew false, and the popup would then have no picture size to work with.
        viewer->SetAdjuster(picture.adjuster,
                            [render](const auto& adjusted) { Show(render, adjusted, false); });
    };
    const auto offerRetry = [render, viewer](const std::string& reason) {
        if (!IsOpen(viewer)) return;
        Ask(Confirm{.title = Localized("POP_02", "Error"),
                    .message = reason,
                    .yes = Localized("SEL_34", "Reintentar"),
                    .no = Localized("POP_56", "Cerrar")})
            .Then([render, viewer](Answer answer) {
                // The viewer can also be left while the question stands, so it is checked again. A
                // retry goes through Fetch and may end in the same question; any answer but YES
                // closes the viewer.
                if (!IsOpen(viewer)) return;
                answer == Answer::YES ? Fetch(render, viewer) : viewer->closeButton->Click();
            });
    };
    RenderManager::GetRenderImage(*render).Then(show).Catch(offerRetry);
}

static Viewer OpenViewer(const Render& render, const std::string& projectId) {
    if (IsPanorama(render)) {
        auto& camera = *SceneCameraManager::mainCamera->Get<SceneCameraManager>();
        camera.SetMode(camera.image360ViewerCameraController.get(), false, false);
        UIEvents::Trigger_SetImage360ViewerProjectId(projectId);
    } else {
        UIEvents::Trigger_PopupOpen(PopupType::IMAGE, "", "", {"", "", projectId});
    }
    return engine::Scene::Find<RenderControls>();
}

void ShowRender(const Render& render) {
    if (const Viewer viewer = OpenViewer(render, render->projectId)) Fetch(render, viewer);
}

void ShowRenderOfOpenProject(const Render& render, const engine::Shared<engine::Texture>& picture) {
    // The empty id keeps the button to the project hidden, as that project is already open.
    const Viewer viewer = OpenViewer(render, "");
    // A picture at hand is shown without a request, and so without an adjuster and its sliders.
    if (viewer) picture ? Show(render, picture) : Fetch(render, viewer);
}

}  // namespace app
