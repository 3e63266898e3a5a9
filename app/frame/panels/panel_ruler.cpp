#include "app/frame/panels/panel_ruler.h"

#include <utility>

#include "app/core/texts/localization_helper.h"
#include "app/editing/edition_manager.h"
#include "app/editing/measures/object_to_object_distance_controller.h"
#include "app/editing/measures/object_wall_distance_controller.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/panels/component_header.h"
#include "app/view/cameras/scene_camera_manager.h"

namespace app {

using namespace engine::build;
using engine::Theme;

static void Close() {
    UIEvents::Trigger_AnimClosePanel(PanelContainer::SIDE);
    UIEvents::Trigger_KillPanel(PanelType::RULER, false);
}

void PanelRuler::Populate(const Options&) {
    UIEvents::Trigger_ShowRuler(false);  // an earlier panel's, which goes only when the frame ends
    UIEvents::OnShowRuler.Add(this, [this](bool isShown) {
        if (!isShown) LeaveRuler();
    });
    measuredToWalls = ObjectWallDistanceController::Instance()->isEnabled;
    measuredToObjects = ObjectToObjectDistanceController::Instance()->isEnabled;
    Add<ComponentHeader>(Localized("BAR_14", "Medir"));
    Piece list = Column(AddContent(), "Measures").FillWidth().Gap(10);
    list.Add<engine::ToggleGroup>().allowsNone = true;
    AddToggle(list, RulerMode::toWall, "arrows-out-line-horizontal",
              Localized("MEA_00", "Distancias a paredes"),
              Localized("MEA_01", "Del objeto elegido a las paredes de su habitación"));
    AddToggle(list, RulerMode::toAssets, "arrows-horizontal", Localized("MEA_02", "Distancias entre objetos"),
              Localized("MEA_03", "Del objeto elegido a los muebles que lo rodean"));
    AddToggle(list, RulerMode::Ruler, "ruler", Localized("MEA_04", "Regla"),
              Localized("MEA_05", "Entre dos puntos cualesquiera del plano"));
}

void PanelRuler::AddToggle(Piece list, RulerMode mode, const char* icon, const std::string& name,
                           const std::string& help) {
    Piece option =
        EmptyToggle(list, Theme::Current().Option(), name).FillWidth().InRow().Padding({14, 12}).Gap(14);
    option.Called(name);
    Symbol(option, icon);
    Piece words = Column(option).FillWidth().Gap(2);
    Text(words, name, engine::type::Strong).FillWidth();
    Text(words, help, engine::type::Small).FillWidth().Tint(Theme::Current().secondary);

    auto& toggle = option.Get<engine::Toggle>();
    toggle.SetGroup(&list.Get<engine::ToggleGroup>());
    const bool isOn =
        (mode == RulerMode::toWall && ObjectWallDistanceController::Instance()->isEnabled) ||
        (mode == RulerMode::toAssets && ObjectToObjectDistanceController::Instance()->isEnabled);
    toggle.SetOn(isOn);
    toggle.onChange.Add(this, [this, mode](bool isChosen) {
        hasRuler = isChosen && mode == RulerMode::Ruler;
        UIEvents::OnLeaveView.RemoveAll(this);
        if (hasRuler) UIEvents::OnLeaveView.Add(this, &Close);
        Measure(isChosen ? std::optional(mode) : std::nullopt);
    });
    if (mode != RulerMode::Ruler) return;
    if (const auto& camera = SceneCameraManager::mainCamera) {
        const auto leaveWithPlan = [&toggle](const CameraBaseState* view) {
            if (!view->IsPlan() && toggle.IsOn()) Close();
        };
        camera->Get<SceneCameraManager>()->OnModeChanged.Add(this, leaveWithPlan);
    }
}

void PanelRuler::Measure(std::optional<RulerMode> mode) {
    if (mode) UIEvents::Trigger_OnCameraPanelButtonClick(CameraButtonAction::TwoDimensions);
    auto& toWalls = *ObjectWallDistanceController::Instance();
    auto& toObjects = *ObjectToObjectDistanceController::Instance();
    toWalls.isEnabled = mode == RulerMode::toWall;
    toObjects.isEnabled = mode == RulerMode::toAssets;
    toWalls.HideLines();
    toObjects.HideLines();
    if (toWalls.isEnabled) toWalls.SetAssetDistances();
    // The ring around a selected object would lie below the ruler.
    if (mode == RulerMode::Ruler) EditionManager::Instance()->DeselectSelectedObject();
    UIEvents::Trigger_ShowRuler(mode == RulerMode::Ruler);
}

// Distances are shown again as they were before it.
void PanelRuler::LeaveRuler() {
    if (!std::exchange(hasRuler, false)) return;
    ObjectWallDistanceController::Instance()->isEnabled = measuredToWalls;
    ObjectToObjectDistanceController::Instance()->isEnabled = measuredToObjects;
}

// The distances stay as they were chosen; the ruler goes.
void PanelRuler::OnDestroyed() {
    if (engine::Scene::IsQuitting()) return;
    LeaveRuler();
    UIEvents::Trigger_ShowRuler(false);
    EditionManager::Instance()->SetIdleState();
}

}  // namespace app
