#include "app/frame/walk/walk_mode_ui.h"

#include <cmath>

#include "app/core/texts/length.h"
#include "app/core/texts/localization_helper.h"
#include "app/frame/panels/side_panel_manager.h"
#include "app/frame/walk/virtual_joystick.h"
#include "app/render/panel/panel_render.h"
#include "app/ui/events/bar_events.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/events/editing_events.h"
#include "app/ui/events/panel_events.h"
#include "app/view/cameras/fov_buttons.h"
#include "app/view/cameras/fps_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

static FpsCameraController& WalkCamera() {
    return *SceneCameraManager::mainCamera->Get<SceneCameraManager>()->fpsController;
}

void WalkModeUI::OnCreated() {
    UIEvents::OnShowWalkModeOptions.Add(this, &WalkModeUI::Show);
    UIEvents::OnWalkFoveButtonClick.Add(this, [this](FovType fovType) { lens = fovType; });
    UIEvents::OnPanelShown.Add(this, &WalkModeUI::OnPanelShown);
}

engine::Button& WalkModeUI::Build(Piece place) {
    engine::Button& leave =
        AddTop(place, Localized("WLK_00", "Paseo"), Localized("WLK_01", "Salir del paseo"));
    leave.onClick.Add(this, [] { WalkCamera().SetPreviousCameraState(); });
    controls = Element(place, "Controls").Stretch();
    VirtualJoystick::Make(*controls).Pin(Align::BottomLeft, {Margin(), Margin()});
    AddPanelButtons();
    AddEyes();
    OnPanelShown(PanelContainer::SIDE, shownPanel);
    // The bars could be used on the way here.
    if (!panelButtons.contains(shownPanel)) UIEvents::Trigger_AnimClosePanel(PanelContainer::SIDE);
    UIEvents::Trigger_AnimClosePanel(PanelContainer::TOP);
    return leave;
}

// --- Panels ---

void WalkModeUI::AddPanelButtons() {
    Piece row = Row(*controls, "Panels").Padding(4).Gap(2).Box(Theme::Current().white, Theme::Floating());
    panelRow = row;
    PlacePanelButtons();
    const auto add = [&](PanelType type, const char* icon, const std::string& name) {
        Piece button = IconButton(row, icon, name).Size(48, 48);
        button.Get<engine::Button>().onClick.Add(this, [this, type] { OpenOrClose(type); });
        panelButtons[type] = button;
    };
    PanelRender::IsOffered() ? add(PanelType::RENDER, "image", Localized("WLK_03", "Imágenes"))
                             : add(PanelType::RENDER, "camera", Localized("BAR_02", "Captura de pantalla"));
    add(PanelType::ENVIRONMENT, "sun-horizon", Localized("BAR_13", "Ambiente"));
}

// Between joystick and lenses. Phones have no room there, nor have tablets beside an open panel.
void WalkModeUI::PlacePanelButtons() {
    constexpr float ROOM = 600;
    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    fittedWidth = controls->Get<engine::RectTransform>()->Size().x;
    const bool hasRoom = !isPhone && fittedWidth >= ROOM;
    hasRoom ? Piece(*panelRow).Pin(Align::Bottom, {0, Margin()})
            : Piece(*panelRow).Pin(Align::BottomLeft, {Margin(), Margin() * 2 + VirtualJoystick::AREA});
}

void WalkModeUI::OnAfterFrame() {
    if (IsShown() && controls->Get<engine::RectTransform>()->Size().x != fittedWidth) PlacePanelButtons();
}

void WalkModeUI::OpenOrClose(PanelType type) {
    if (type == PanelType::RENDER && !PanelRender::IsOffered()) return UIEvents::Trigger_TakeScreenshot();
    if (shownPanel == type) return UIEvents::Trigger_AnimClosePanel(PanelContainer::SIDE);
    SceneEvents::Trigger_Deselect();
    UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, type, {true});  // true: on a walk
}

void WalkModeUI::OnPanelShown(PanelContainer container, PanelType type) {
    if (container != PanelContainer::SIDE) return;
    shownPanel = type;
    if (!IsShown()) return;
    for (const auto& [panel, button] : panelButtons) button->SetChosen(panel == type);
    const bool isOpen = type != PanelType::NONE;
    controls->SetActive(!isOpen || CurrentPlatform() != BuildPlatform::Mobile);
    Piece(*controls).Stretch({0, isOpen ? SidePanelManager::WIDTH.GetSettingByCurrentPlatform() : 0, 0, 0});
}

// --- Eyes ---

void WalkModeUI::AddEyes() {
    constexpr float LOWEST = 0.5f, HIGHEST = 2.5f;  // in metres
    Piece card = Column(*controls, "Eyes").Padding(12).Gap(4).Box(Theme::Current().white, Theme::Floating());
    card.Pin(Align::BottomRight, {-Margin(), Margin()});
    FovButtons::Make(card.Width(188)).FovButtonPressed(lens);
    const std::string name = Localized("WLK_02", "Altura");
    Piece words = Row(card).FillWidth().Padding({0, 0, 8, 0});
    Text(words, name).FillWidth().Tint(Theme::Current().secondary);
    height = Text(words, "", engine::type::Strong);
    auto& slider = Track(card, LOWEST, HIGHEST, name).Get<engine::Slider>();
    slider.SetStep(0.01f).SetWording(&InMetres).SetValue(WalkCamera().Start().position.y);
    slider.onChange.Add(this, [this](float value) {
        const float metres = std::nearbyint(value * 100) / 100;
        WalkCamera().SetEyeHeight(metres);
        ShowHeight(metres);
    });
    ShowHeight(slider.Value());
}

void WalkModeUI::ShowHeight(float metres) {
    height->SetText(InMetres(metres));
}

}  // namespace app
