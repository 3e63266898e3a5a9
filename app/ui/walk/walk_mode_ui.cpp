/*
 * Puts up the controls of a walk and takes them away again. SetWalkMode, called by
 * OnShowWalkModeOptions, is the switch: it destroys the old container, builds a fresh one if asked
 * to, and gives the bars, the zoom panel and the pinch zoom the opposite state. The close button
 * and the height slider act on the walk camera directly, while the chosen lens comes back by an
 * event and outlives the container.
 */
#include "app/ui/walk/walk_mode_ui.h"

#include <cmath>

#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "app/editing/input_utils.h"
#include "app/ui/bars/bar_events.h"
#include "app/ui/walk/virtual_joystick.h"
#include "app/view/cameras/camera_events.h"
#include "app/view/cameras/fov_buttons.h"
#include "app/view/cameras/fps_camera_controller.h"
#include "app/view/cameras/pinch_camera_zoom.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "engine/io/culture.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;
using Texts = LocalizationHelper;

// Needs a main camera that carries a SceneCameraManager.
static FpsCameraController& WalkCamera() {
    return *SceneCameraManager::mainCamera->Get<SceneCameraManager>()->fpsController;
}

static float Margin() {
    return CurrentPlatform() == BuildPlatform::Mobile ? 12 : 20;
}

void WalkModeUI::OnCreated() {
    UIEvents::OnShowWalkModeOptions.Add(this, &WalkModeUI::SetWalkMode);
    UIEvents::OnWalkFoveButtonClick.Add(this, [this](FovType fovType) { lens = fovType; });
}

void WalkModeUI::SetWalkMode(bool isVisible) {
    // An earlier container goes in either case, so two calls with true don't leave two sets of
    // controls.
    if (container) {
        container->SetActive(false);
        engine::Scene::Destroy(container.Get());
    }
    if (isVisible) Build();
    UIEvents::Trigger_ShowHideTopPanel(!isVisible);
    UIEvents::Trigger_ShowHidePanelBar(!isVisible);
    UIEvents::Trigger_ShowHideCameraBar(!isVisible, {});
    UIEvents::Trigger_ShowHideZoomPanel(!isVisible);
    InputUtils::pinchCameraZoom->EnableZoom(!isVisible);
}

void WalkModeUI::Build() {
    Piece place = Element(Owner(), "Walk").Stretch();
    engine::Canvas::FitToSafeArea(place.Rect());
    // Set before the parts are added, since AddTop and AddEyes build into container.
    container = place;
    AddTop();
    VirtualJoystick::Make(place).Pin(Align::BottomLeft, {Margin(), Margin()});
    AddEyes();
}

void WalkModeUI::AddTop() {
    const Theme& theme = Theme::Current();
    const float margin = Margin();
    // The padding is taken from the docked height, so 44 remain for the row: 56 - 12 on mobile.
    Piece top = Row(*container, "Top").Dock(Align::Top, 44 + margin).Padding({margin, margin, margin, 0});
    Piece title = Row(top, "Title").Height(44).Padding({16, 0}).Box(theme.white, Theme::Floating());
    Text(title.Align(Align::Left), Texts::TextOr("WLK_00", "PASEO"), engine::type::Strong);
    Space(top);
    Piece close = TextButton(top, Texts::TextOr("WLK_01", "Salir del paseo"), theme.Secondary(), "x");
    // This only asks the camera to go back; the controls stay until SetWalkMode gets false.
    close.Get<engine::Button>().onClick.Add(this, [] { WalkCamera().SetPreviousCameraState(); });
}

void WalkModeUI::AddEyes() {
    constexpr float LOWEST = 0.5f, HIGHEST = 2.5f;  // in metres
    Piece card = Column(*container, "Eyes").Padding(12).Gap(4).Box(Theme::Current().white, Theme::Floating());
    card.Pin(Align::BottomRight, {-Margin(), Margin()});
    FovButtons::Make(card.Width(188)).FovButtonPressed(lens);
    const std::string name = Texts::TextOr("WLK_02", "Altura");
    Piece words = Row(card).FillWidth().Padding({0, 0, 8, 0});
    Text(words, name).FillWidth().Tint(Theme::Current().secondary);
    height = Text(words, "", engine::type::Strong);
    auto& slider = Track(card, LOWEST, HIGHEST, name).Get<engine::Slider>();
    slider.SetStep(0.01f).SetValue(WalkCamera().Start().position.y);
    // Added after the start value is set, so building the card doesn't move the eyes; for the same
    // reason the label needs its own first ShowHeight below.
    slider.onChange.Add(this, [this](float value) {
        // Rounds to whole centimetres, so a float such as 1.6299999 is used and shown as 1.63.
        const float metres = std::nearbyint(value * 100) / 100;
        WalkCamera().SetEyeHeight(metres);
        ShowHeight(metres);
    });
    ShowHeight(slider.Value());
}

void WalkModeUI::ShowHeight(float metres) {
    const engine::Culture culture = engine::Host::Current().device.UserCulture();
    height->SetText(engine::WriteNumber(metres, "0.00", culture) + "m");
}

}  // namespace app
