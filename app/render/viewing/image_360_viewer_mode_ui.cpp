/*
 * Puts a panorama on the sphere's material and shows the controls around it, driven by three UI
 * events. The event that shows the mode has to come first, since a picture or project id that
 * arrives while this is hidden is dropped. Each new picture brings up the hand, and OnFrame takes
 * it away once the camera has turned.
 */
#include "app/render/viewing/image_360_viewer_mode_ui.h"

#include "app/home/static_resources.h"
#include "app/render/render_events.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/pages/complete_panel_manager.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "engine/graphics/mesh_renderer.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

static SceneCameraManager& Camera() {
    return *SceneCameraManager::mainCamera->Get<SceneCameraManager>();
}

// Without a picture it is dark.
static void ShowOnSphere(const engine::Shared<engine::Texture>& texture) {
    // The material is shared, so what is set here stays until it is set again, even when this is
    // hidden.
    const auto material = StaticResources::Instance()->sphere360ImageViewer->SharedMaterial();
    material->SetTexture(texture);
    material->SetColor(texture ? engine::Color::White() : engine::Color::Black());
}

void Image360ViewerModeUI::OnCreated() {
    UIEvents::OnSetShowImage360ViewerMode.Add(this, &Image360ViewerModeUI::SetImage360Mode);
    UIEvents::OnSetImage360ViewerTexture360.Add(this, &Image360ViewerModeUI::Set360Image);
    UIEvents::OnSetImage360ViewerProjectId.Add(this, [this](const std::string& projectId) {
        if (IsShown()) controls->SetProjectRelated(projectId);
    });
}

void Image360ViewerModeUI::SetImage360Mode(bool isVisible) {
    if (isVisible) CompletePanelManager::Instance()->CloseAllPanels();
    // Cleared both ways: on opening, the last panorama must not show until the new one arrives,
    // and on closing, the material shouldn't hold on to its texture.
    ShowOnSphere(nullptr);
    UIEvents::Trigger_ShowHidePopup(!isVisible);
    UIEvents::Trigger_ShowHideSidePanel(!isVisible);
    Show(isVisible);
}

engine::Button& Image360ViewerModeUI::Build(Piece place) {
    controls = RenderControls::Make(place);
    // Leaving goes through the camera's mode; the button doesn't hide this by itself.
    controls->closeButton->onClick.Add(this, [] { Camera().SetPreviousModeOpened(false, false); });
    Piece hand = Element(place, "Hand").Size(72, 72).Pin(Align::Center).Hidden();
    hand.Box(Theme::Current().ink.WithAlpha(0.5f), {36});
    // The hand lies in the middle of the view and must not catch the very swipe that it asks for.
    hand.Add<engine::ElementGroup>().SetCatchesPointer(false);
    Symbol(hand, "hand-swipe-right", 36).Tint(Theme::Current().white).Pin(Align::Center);
    panoramicHandIcon = hand;
    return *controls->closeButton;
}

void Image360ViewerModeUI::OnFrame() {
    // Compared exactly, so the slightest turn is enough. If the camera already looks elsewhere
    // when a picture arrives, the hand goes with the next frame.
    const bool hasTurned = Camera().Pose().Forward() != engine::Vector3::Forward();
    if (IsShown() && hasTurned) panoramicHandIcon->SetActive(false);
}

void Image360ViewerModeUI::Set360Image(const engine::Shared<engine::Texture>& texture,
                                       const std::string& textureName) {
    if (!texture || !IsShown()) return;
    ShowOnSphere(texture);
    controls->SetImage(texture, textureName);
    panoramicHandIcon->SetActive(true);
}

}  // namespace app
