#include "app/frame/bars/tools_bar_manager.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/location_controller.h"
#include "app/frame/bars/camera_zoom.h"
#include "app/frame/panels/side_panel_manager.h"
#include "app/ui/events/bar_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/layers.h"
#include "app/ui/loading.h"
#include "engine/ui/safe_area.h"

namespace app {

using namespace engine::build;

void ToolsBarManager::OnStart() {
    ConfigurationInstaller::Instance().AddListenerSettingsDownloaded(this,
                                                                     [this] { StartRoutine(Appear()); });
}

// Nobody sees the bars while people wait for what covers them, and they would only hold that up.
engine::Routine ToolsBarManager::Appear() {
    if (Loading::isCovering) {
        co_await engine::Until([] { return !Loading::isCovering; });
        co_await engine::NextFrame();
    }
    SetUpBars();
    LocationController::Current()->OnProcessLocations.Add(this, &ToolsBarManager::RenewBars);
    UIEvents::OnPanelShown.Add(this, [this](PanelContainer container, PanelType type) {
        (container == PanelContainer::SIDE ? sidePanel : topPanel) = type;
        FitScene();
    });
    UIEvents::OnShowHidePanelBar.Add(this, [this](bool isVisible) {
        hasPanelBar = isVisible;
        if (isOutdated) RenewBars();
        FitScene();
    });
}

// On a walk, say, something else stands in their place.
void ToolsBarManager::RenewBars() {
    isOutdated = !hasPanelBar;
    if (isOutdated) return;
    SetUpBars();
    topBar->OnPanelShown(PanelContainer::TOP, topPanel);
    panelBar->OnPanelShown(PanelContainer::SIDE, sidePanel);
    cameraBar->OnPanelShown(PanelContainer::SIDE, sidePanel);
}

void ToolsBarManager::SetUpBars() {
    if (bars) engine::Scene::Destroy(bars.Get());
    Piece place = Element(Owner(), "Bars").Stretch();
    place.Add<engine::SafeArea>();
    bars = place;
    // As people read them, and go through them with Tab.
    topBar = TopBarComponent::Make(place);
    panelBar = PanelBarComponent::Make(place);
    scene = Element(place, "Scene");
    cameraBar = CameraBarComponent::Make(scene->Owner());
    CameraBarZoomComponent::Make(scene->Owner());
    FitScene();
}

// A phone may be turned round at any time, and its keyboard takes much of the window.
void ToolsBarManager::OnFrame() {
    const engine::Vector2 screen = engine::Host::Current().display.Shape().size;
    if (!bars || std::exchange(fittedTo, screen) == screen) return;
    panelBar->Dock();
    FitScene();
}

void ToolsBarManager::FitScene() {
    const float top = TOP_BAR_HEIGHT.GetSettingByCurrentPlatform();
    const float bar = hasPanelBar ? PanelBarComponent::THICKNESS.GetSettingByCurrentPlatform() : 0;
    // On a phone the panel leaves the camera bar no room, and too little on a small tablet.
    constexpr float LEAST_ROOM = 328;
    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    const bool isPanelOpen = sidePanel != PanelType::NONE;
    const float panel = isPanelOpen ? SidePanelManager::WIDTH.GetSettingByCurrentPlatform() : 0;
    const float room = engine::Host::Current().display.Shape().size.x - bar - panel;
    scene->Owner().SetActive(!isPanelOpen || (!isPhone && room >= LEAST_ROOM));
    const engine::Insets covered =
        IsUprightPhone() ? engine::Insets{0, 0, top, bar} : engine::Insets{0, bar + panel, top, 0};
    Piece(scene->Owner()).Stretch(covered);
}

}  // namespace app
