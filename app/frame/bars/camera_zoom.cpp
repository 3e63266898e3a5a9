/*
 * Makes the two zoom buttons in the corner, except on phones, and tells listeners when zooming
 * begins and ends. A pointer raises the beginning when it goes down and the end when it goes up,
 * and wasHeld then keeps the click from zooming again. A click without a pointer runs a short
 * routine that raises both.
 */
#include "app/frame/bars/camera_zoom.h"

#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/events/camera_events.h"

namespace app {

using namespace engine::build;
using engine::Theme;

void CameraBarZoomComponent::Make(engine::SceneObject& scene) {
    if (CurrentPlatform() == BuildPlatform::Mobile) return;
    Piece buttons = Column(scene, "Zoom").Padding(3).Box(Theme::Current().white, Theme::Floating());
    buttons.Pin(engine::Align::BottomRight).Add<CameraBarZoomComponent>();
}

void CameraBarZoomComponent::OnCreated() {
    Owner().Add<engine::ElementGroup>().SetName(Localized("BAR_33", "Zoom"));
    const auto add = [this](ZoomMode mode, const char* icon, const std::string& name) {
        IconButton(Owner(), icon, name).Add<CameraBarZoomButton>().mode = mode;
    };
    add(ZoomMode::ZoomIn, "plus", Localized("BAR_22", "Acercar"));
    add(ZoomMode::ZoomOut, "minus", Localized("BAR_23", "Alejar"));
    UIEvents::OnShowHideZoomPanel.Add(this, [this](bool isVisible) { Owner().SetActive(isVisible); });
}

// In a small window, which the page may become at any time, an open panel leaves no room for them beside the
// camera bar. They stay where they are when one opens.
void CameraBarZoomComponent::OnAfterFrame() {
    constexpr float WIDTH_FOR_ALL = 1040, BESIDE = 20, ABOVE = 90;
    auto& rect = *Get<engine::RectTransform>();
    // Measured two levels up, not at the direct parent, so that the height doesn't depend on what
    // narrows the latter. A window of 1000 lifts the buttons to 90; from 1040 on they sit at 20.
    const float window = rect.Parent()->Parent()->Size().x;
    rect.SetAnchoredPosition({-BESIDE, window < WIDTH_FOR_ALL ? ABOVE : BESIDE});
}

bool CameraBarZoomButton::OnPointerDown(const engine::Pointer&) {
    wasHeld = true;
    UIEvents::Trigger_OnCameraZoomButtonClick(mode, true);
    return true;
}

bool CameraBarZoomButton::OnPointerUp(const engine::Pointer&) {
    UIEvents::Trigger_OnCameraZoomButtonClick(mode, false);
    return true;
}

void CameraBarZoomButton::OnStart() {
    Get<engine::Button>()->onClick.Add(this, &CameraBarZoomButton::OnClick);
}

void CameraBarZoomButton::OnClick() {
    // Reads and clears the flag in one step, so that one hold silences one click and a later press
    // of a key zooms.
    if (!std::exchange(wasHeld, false)) StartRoutine(ZoomABit());
}

// The keyboard presses without holding.
engine::Routine CameraBarZoomButton::ZoomABit() {
    constexpr double SECONDS = 0.15;
    UIEvents::Trigger_OnCameraZoomButtonClick(mode, true);
    co_await engine::RealSeconds(SECONDS);
    UIEvents::Trigger_OnCameraZoomButtonClick(mode, false);
}

// A button hidden while it is held may never hear the pointer go up, and the zooming would go on.
void CameraBarZoomButton::OnDisabled() {
    UIEvents::Trigger_OnCameraZoomButtonClick(mode, false);
}

}  // namespace app
