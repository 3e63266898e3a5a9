/*
 * Shows the bar that stands in for the usual panels while a plan is measured or the scale of an
 * imported one is set. It is driven by OnSetBuildMode, which removes the old bar, builds a new one
 * when switched on, and sets panels, ruler and plan to match. The button that ends the work
 * doesn't take the bar away itself but triggers the same event, so that both ways of closing run
 * through one place.
 */
#include "app/editing/plans/build_mode_ui.h"

#include "app/core/broker_event_manager.h"
#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "app/editing/edition_manager.h"
#include "app/ui/events/bar_events.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/free_view.h"
#include "app/ui/hint_popup_controller.h"
#include "app/ui/pointer/input_utils.h"
#include "app/view/floor_plan_canvas.h"
#include "engine/ui/safe_area.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

void BuildModeUI::OnCreated() {
    UIEvents::OnSetBuildMode.Add(
        this, [this](bool isOn, bool isImportPlane, bool) { OnSetBuildMode(isOn, isImportPlane); });
    // Who has to sign in again leaves a plan half done.
    BrokerEventManager::editorModeOnEvent.Add(this, [this] {
        // Goes out only while a bar is open; otherwise there is no build mode to end.
        if (container) UIEvents::Trigger_SetBuildMode(false, false, false);
    });
}

void BuildModeUI::OnSetBuildMode(bool isOn, bool isImportPlane) {
    // Done when switching on as well, so a second call replaces the bar instead of adding another.
    if (container) {
        container->SetActive(false);
        engine::Scene::Destroy(container.Get());
    }
    if (isOn) {
        Build(isImportPlane);
    } else {
        HintPopupController::Instance()->CloseHintPopup();  // it helped with what is over
    }
    UIEvents::Trigger_ShowHideTopPanel(!isOn);
    UIEvents::Trigger_ShowHidePanelBar(!isOn);
    UIEvents::Trigger_ShowHideCameraBar(!isOn,
                                        {CameraButtonAction::Recenter, CameraButtonAction::ScreenShot});
    UIEvents::Trigger_ShowRulerPlane(isOn && isImportPlane);
    FloorPlanCanvas& plan = *FloorPlanCanvas::Instance();
    plan.SetSolid(isOn);
    UIEvents::Trigger_ShowHidePlaneHiderToggle(!isOn && plan.HasPicture());
}

void BuildModeUI::Build(bool isImportPlane) {
    const Theme& theme = Theme::Current();
    const float margin = CurrentPlatform() == BuildPlatform::Mobile ? 12 : 20;
    Piece place = Element(Owner(), "Building").Stretch();
    place.Add<engine::SafeArea>();
    // Has to be set before AddPlaneTutorial is called below, which puts its card into it.
    container = place;
    // 44 for the buttons plus the margin above them: 56 on Mobile, 64 elsewhere.
    Piece top = Row(place, "Top").Dock(Align::Top, 44 + margin).Padding({margin, margin, margin, 0}).Gap(8);
    top.Add<CoversView>().from = ScreenEdge::Top;

    Piece title = Row(top, "Title").Height(44).Padding({16, 0}).Box(theme.white, Theme::Floating());
    Text(title.Align(Align::Left),
         isImportPlane ? Localized("PLN_00", "Escala del plano") : Localized("PLN_01", "Medidas"),
         engine::type::SectionTitle);
    Space(top);
    if (isImportPlane) {
        Piece turn = TextButton(top, Localized("PLN_02", "Girar"), theme.Secondary(), "arrow-clockwise");
        turn.Get<engine::Button>().onClick.Add(this, [] { FloorPlanCanvas::Instance()->Turn(); });
        if (!InputUtils::isMobile()) AddPlaneTutorial();
    }
    Piece close = isImportPlane ? TextButton(top, Localized("POP_01", "Cancelar"), theme.Secondary())
                                : TextButton(top, Localized("PLN_03", "Terminar"), theme.Primary(), "check");
    close.Get<engine::Button>().onClick.Add(this, [isImportPlane] {
        // Comes first, as the event leads to OnSetBuildMode, which asks the plan whether it has a
        // picture.
        if (isImportPlane) FloorPlanCanvas::Instance()->GoBack();
        UIEvents::Trigger_SetBuildMode(false, false, false);
        EditionManager::Instance()->SetIdleState();
    });
    // Leaving the view counts as a click on this button, so it cancels an import but finishes
    // measuring.
    UIEvents::OnLeaveView.Add(&close.Get<engine::Button>(), &engine::Button::Click);
}

void BuildModeUI::AddPlaneTutorial() {
    const Theme& theme = Theme::Current();
    Piece card = Column(*container, "Tutorial").Width(320).Padding({20, 8, 8, 20}).Gap(12);
    card.Pin(Align::BottomLeft, {20, 20}).Box(theme.white, Theme::Floating());
    Piece head = Row(card).FillWidth().Gap(8);
    Text(head, Localized("PLN_10", "Cómo se ajusta la escala"), engine::type::SectionTitle).FillWidth();
    Piece close = IconButton(head, "x", Localized("POP_56", "Cerrar"));
    // Captures the scene object, since the local card is gone by the time of the click. The card
    // is only hidden; the next Build for an import makes a new one.
    close.Get<engine::Button>().onClick.Add(
        this, [&card = static_cast<engine::SceneObject&>(card)] { card.SetActive(false); });
    const auto add = [&](const char* icon, const std::string& text) {
        Piece step = Row(card).FillWidth().Gap(12).Padding({0, 12, 0, 0});
        Symbol(step, icon).Tint(theme.scene);
        Text(step, text).FillWidth();
    };
    add("ruler", Localized("PLN_11", "Lleva los dos puntos a los extremos de una medida que conozcas."));
    add("check", Localized("PLN_12", "Pulsa Aceptar."));
    add("pencil-simple", Localized("PLN_13", "Escribe esa medida en metros."));
}

}  // namespace app
