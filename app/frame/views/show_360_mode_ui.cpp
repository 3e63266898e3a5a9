/*
 * Builds the controls of the turning presentation and passes what people do with them to the
 * camera's controller. The controller alone knows whether the view turns; the button's icon and
 * name are read back from it after building and after each press. Leaving is an event that asks
 * for the 3D view.
 */
#include "app/frame/views/show_360_mode_ui.h"

#include "app/core/texts/localization_helper.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/free_view.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/cameras/show_360_camera_controller.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

static Show360CameraController& Presentation() {
    return *SceneCameraManager::mainCamera->Get<SceneCameraManager>()->show360Controller;
}

void Show360ModeUI::OnCreated() {
    UIEvents::OnSetShow360Mode.Add(this, [this](bool isOn) { Show(isOn); });
}

engine::Button& Show360ModeUI::Build(Piece place) {
    engine::Button& leave = AddTop(place, Localized("TUR_00", "Vista 360°"), Localized("TUR_01", "Salir"));
    leave.onClick.Add(
        this, [] { UIEvents::Trigger_OnCameraPanelButtonClick(CameraButtonAction::ThreeDimensions); });

    Piece card = Row(place, "Controls").Padding({6, 16, 6, 6}).Gap(10).Align(Align::Center);
    card.Pin(Align::Bottom, {0, Margin()}).Box(Theme::Current().white, Theme::Floating());
    card.Add<CoversView>();
    pause = IconButton(card, "pause", "");
    pause->onClick.Add(this, &Show360ModeUI::PauseOrResume);
    const std::string speed = Localized("TUR_04", "Velocidad");
    Text(card, speed).Tint(Theme::Current().secondary);
    auto& slider = Track(card, 0, 1, speed).Width(150).Get<engine::Slider>();
    slider.onChange.Add(this, [](float share) { Presentation().SetSpeed(share); });
    // Set after the listener is attached, so that this first value reaches the controller as its
    // speed, too.
    slider.SetValue(speedStartValue);
    ShowWhetherItTurns();
    return leave;
}

void Show360ModeUI::PauseOrResume() {
    Presentation().IsAutomaticOrbiting() ? Presentation().PauseAutomaticOrbiting()
                                         : Presentation().ResumeAutomaticOrbiting();
    ShowWhetherItTurns();
}

void Show360ModeUI::ShowWhetherItTurns() {
    // Asks the controller instead of keeping a flag here, which could drift from what the camera
    // does. The button offers the opposite of the present state.
    const bool isPaused = !Presentation().IsAutomaticOrbiting();
    pause->Owner().GetBelow<engine::Icon>()->SetName(isPaused ? "play" : "pause");
    pause->SetName(isPaused ? Localized("TUR_03", "Continuar") : Localized("TUR_02", "Pausa"));
}

}  // namespace app
