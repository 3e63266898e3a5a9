/*
 * Holds the side panel's place on the screen: docked at the right, or along the bottom on an
 * upright phone. Fit() derives size, open position and covered area from the platform, the bars
 * and two shares, pulledUp and aside. Pulling the grip changes pulledUp, which OnFrame notices
 * through the changed Height() and answers with a new Fit(); stepping aside calls Fit() itself at
 * every step. Both movements end in a goal of 0 or 1, and TellWhatItCovers() announces the open
 * panel again so that listeners learn of the new area.
 */
#include "app/frame/panels/side_panel_manager.h"

#include <algorithm>

#include "app/browser/materials/panel_materials.h"
#include "app/browser/materials/panel_molding.h"
#include "app/browser/materials/panel_paint.h"
#include "app/browser/panel_catalogue.h"
#include "app/browser/panel_inspector.h"
#include "app/core/texts/localization_helper.h"
#include "app/frame/bars/panel_bar.h"
#include "app/frame/panels/panel_build.h"
#include "app/frame/panels/panel_environment.h"
#include "app/frame/panels/panel_ruler.h"
#include "app/render/panel/panel_render.h"
#include "app/ui/events/bar_events.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/free_view.h"
#include "app/ui/layers.h"
#include "app/ui/pointer/scene_pointer.h"
#include "app/ui/widgets/pull_grip.h"
#include "engine/time/tween.h"
#include "engine/ui/safe_area.h"

namespace app {

using namespace engine::build;
using engine::Align;

static constexpr float HEIGHT_ON_PHONE = 430, LOW_HEIGHT = 176;
static constexpr float RADIUS = 20;
static constexpr float GRIP_HEIGHT = 100;  // of a low panel's upper part
static constexpr float ASIDE = 60;  // what is left of it then: where people can put back what they carry
static constexpr ViewSettings<float> WAY_OUT{.Tablet = 80, .Mobile = 60, .Desktop = 80};  // of the walk

void SidePanelManager::OnCreated() {
    PanelsManager::OnCreated();
    Fit();
    SetPanel<PanelBuild>(PanelType::BUILD);
    SetPanel<PanelCatalogue>(PanelType::CONSTRUCTIVE_ELEMENTS);
    SetPanel<PanelCatalogue>(PanelType::ASSETS);
    SetPanel<PanelInspector>(PanelType::INSPECTOR);
    SetPanel<PanelInspector>(PanelType::SCALABLEINSPECTOR);
    SetPanel<PanelMaterials>(PanelType::WALL);
    SetPanel<PanelMaterials>(PanelType::MATERIAL_WALL);
    SetPanel<PanelMaterials>(PanelType::MATERIAL_FLOOR);
    SetPanel<PanelMolding>(PanelType::BASEBOARD_WALL);
    SetPanel<PanelMolding>(PanelType::CEILING_CORNICES_WALL);
    SetPanel<PanelPaint>(PanelType::MATERIAL_PAINT);
    SetPanel<PanelEnvironment>(PanelType::ENVIRONMENT);
    SetPanel<PanelRuler>(PanelType::RULER);
    SetPanel<PanelRender>(PanelType::RENDER);
    UIEvents::OnKillSideAnyOpenPanel.Add(this, &SidePanelManager::KillAnyOpenPanel);
    UIEvents::OnShowHideSidePanel.Add(this, [this](bool isVisible) { Owner().SetActive(isVisible); });
    // Fit() is called directly here because FitIfChanged() compares the parent's size and the
    // height alone, and would miss that the bars have come or gone.
    UIEvents::OnShowWalkModeOptions.Add(this, [this](bool isVisible) {
        hasBars = !isVisible;
        Fit();
    });
    UIEvents::OnGetCurrentPanel.Add(this, &SidePanelManager::GetCurrentPanel);
    UIEvents::OnSetPanelStatus.Add(this, [this](auto& status) { panelStatus = status; });
    UIEvents::OnRemoveStatus.Add(this, [this] { panelStatus = nullptr; });
    ScenePointer::OnTaken.Add(this, [this] {
        if (CurrentPlatform() == BuildPlatform::Mobile && !wasClosed &&
            ScenePointer::Instance()->IsCarrying())
            StepAside(1);
    });
    // This needs no condition of its own: StepAside(0) returns at once when the panel has not
    // stepped aside.
    ScenePointer::OnGivenBack.Add(this, [this] { StepAside(0); });
    // Who has pulled it up sees the next object's page like that, too, until it is closed.
    UIEvents::OnPanelShown.Add(this, [this](PanelContainer shown, PanelType type) {
        if (shown != PanelContainer::SIDE) return;
        // The exchange yields the old wasClosed and stores the new one, which the right side then
        // reads. So the panel starts low when it goes from closed to open, but a change from one
        // open panel to another keeps pulledUp and goal.
        if (std::exchange(wasClosed, type == PanelType::NONE) && !wasClosed) pulledUp = goal = 0;
        if (grip) {
            grip->SetName(goal == 1 ? Localized("INF_42", "Ver menos") : Localized("INF_41", "Ver más"));
        }
        FitIfChanged();
    });
}

// The home, into which things are carried, stays in sight above it. A phone's keyboard leaves room for the
// panel alone.
float SidePanelManager::HeightWithin(float room) const {
    // A room of 700 gives min(430, 540) = 430, and one of 500 gives 340. With 390, only 230 would
    // be left after the home's share, less than LEAST, so the panel may use all 390.
    constexpr float HOME = 160, LEAST = 240;
    return std::min(fittedHeight, room - HOME < LEAST ? room : room - HOME);
}

// Beside the home, or over its lower part on an upright phone. Where the bars have left, on a walk, it takes
// their place; the way out stays above it.
void SidePanelManager::Fit() {
    const float wayOut = hasBars ? 0 : WAY_OUT.GetSettingByCurrentPlatform();
    const float topBar = hasBars ? TOP_BAR_HEIGHT.GetSettingByCurrentPlatform() : 0;
    const float panelBar = hasBars ? PanelBarComponent::THICKNESS.GetSettingByCurrentPlatform() : 0;
    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile, isBelow = IsUprightPhone();
    // These two record what the layout was made for, and FitIfChanged() compares against them.
    // fittedHeight must be set before HeightWithin() reads it below.
    fittedTo = frame->Parent()->Size();
    fittedHeight = Height();
    Piece place(frame->Owner());
    if (isBelow) {
        const float room = fittedTo.y - topBar - panelBar - wayOut;
        place.Dock(Align::Bottom, HeightWithin(room), {0, 0, 0, panelBar});
    } else {
        // WIDTH.Mobile is 0, so a phone lying on its side borrows the tablet's width.
        const float width = isPhone ? WIDTH.Tablet : WIDTH.GetSettingByCurrentPlatform();
        place.Dock(Align::Right, std::min(width, fittedTo.x - panelBar), {0, panelBar, topBar, 0});
    }
    SetTop(isBelow ? 0 : wayOut);
    const engine::Vector2 size = frame->Size();
    // The way from fully open to aside, measured after docking. A panel 176 high gets -116 and
    // keeps 60 in sight, one 344 wide gets 284. The min and max keep a panel smaller than ASIDE
    // from moving the wrong way.
    const engine::Vector2 way = isBelow ? engine::Vector2{0, std::min(ASIDE - size.y, 0.0f)}
                                        : engine::Vector2{std::max(size.x - ASIDE, 0.0f), 0};
    SetOpenPosition(frame->AnchoredPosition() + way * aside);
    auto& covers = *frame->Get<CoversView>();
    covers.from = isBelow ? ScreenEdge::Bottom : ScreenEdge::Right;
    // How far the panel still is from where it is heading, 0 on arrival. With a way of -116, aside
    // at 0 and asideGoal at 1, rest.y is 116.
    const engine::Vector2 rest = way * (aside - asideGoal);
    covers.aside = {covers.aside.x + rest.x, rest.y};
}

Piece SidePanelManager::MakeFrame() {
    const auto& theme = engine::Theme::Current();
    Piece place = Element(Owner(), "Place").Stretch();
    place.Add<engine::SafeArea>();
    Piece made = Element(place, "Side panel");
    made.Add<CoversView>();
    // Other platforms return before MakeGrip(), so grip stays null there and has to be checked
    // before use.
    if (CurrentPlatform() != BuildPlatform::Mobile) return made.Box(theme.white).Edge(Align::Left);
    // Its lower corners are out of sight.
    Element(made, "Sheet")
        .Stretch({0, 0, 0, BEYOND_SCREEN})
        .Box(theme.white, {RADIUS, 0, engine::Color::Clear(), 0, engine::Shadow::Floating});
    MakeGrip(made);
    return made;
}

// A phone may be turned round at any time.
void SidePanelManager::OnFrame() {
    PanelsManager::OnFrame();
    FitIfChanged();
}

void SidePanelManager::FitIfChanged() {
    // The grip shows only while the current panel is low, and currentPanel can change between
    // frames, hence the update on every call.
    if (grip) grip->Owner().SetActive(IsLow());
    if (fittedTo != frame->Parent()->Size() || fittedHeight != Height()) Fit();
}

// --- A low panel is pulled up ---

bool SidePanelManager::IsLow() const {
    return IsUprightPhone() && currentPanel && currentPanel->OpensLow();
}

float SidePanelManager::Height() const {
    // Halfway up, at pulledUp = 0.5, a low panel is 303 high. Panels that don't open low ignore
    // pulledUp.
    return IsLow() ? engine::Lerp(LOW_HEIGHT, HEIGHT_ON_PHONE, pulledUp) : HEIGHT_ON_PHONE;
}

// The grip lies below the panel's title, all of which can be taken hold of.
void SidePanelManager::MakeGrip(engine::SceneObject& sheet) {
    const engine::ControlLook unseen{{RADIUS}, engine::StateColors::All(engine::Color::Clear()), {}, {}};
    Piece area = EmptyButton(sheet, unseen, "Grip").Dock(Align::Top, GRIP_HEIGHT);
    Element(area, "Bar").Size(36, 4).Pin(Align::Top, {0, -6}).Box(engine::Theme::Current().line, {2});
    grip = area.Get<engine::Button>();
    // Toggles the goal rather than the present height, so a tap during the movement turns it
    // round.
    grip->onClick.Add(this, [this] { PullTo(1 - goal); });
    auto& finger = area.Add<PullGrip>();
    finger.onPull.Add(this, [this](float way) {
        pull.Stop();
        const float before = pulledUp;
        // The full way is 430 - 176 = 254, so a pull of 127 changes the share by 0.5.
        pulledUp = std::clamp(pulledUp + way / (HEIGHT_ON_PHONE - LOW_HEIGHT), 0.0f, 1.0f);
        // The last direction decides where the panel goes on release, however short the pull. A
        // pull against either end changes nothing and leaves the goal alone.
        if (pulledUp != before) goal = pulledUp > before ? 1.0f : 0.0f;
    });
    finger.onLetGo.Add(this, [this] { PullTo(goal); });
}

void SidePanelManager::PullTo(float share) {
    goal = share;
    pull.Stop();
    // The tween writes nothing but pulledUp; OnFrame turns it into a height. Starting at the
    // present value avoids a jump when a pull or an earlier tween was cut short.
    pull = engine::Tween::Value<float>(Id(), pulledUp, goal, 0.25f, [this](float now) { pulledUp = now; },
                                       {engine::easing::CircularOut, [this] { TellWhatItCovers(); }, true});
}

void SidePanelManager::TellWhatItCovers() const {
    // Sends the same event as an opening. In this class's own handler wasClosed is already false,
    // so the repeat doesn't reset pulledUp.
    if (!wasClosed && currentPanel)
        UIEvents::Trigger_PanelShown(PanelContainer::SIDE, currentPanel->panelType);
}

// Whoever carries something into the home needs its floor more than the panel.
void SidePanelManager::StepAside(float share) {
    // The goal is stored before anything is laid out, since Fit() needs it for the covered area.
    // Asking again for the same goal leaves a running movement undisturbed.
    if (std::exchange(asideGoal, share) == share) return;
    const auto place = [this](float now) {
        aside = now;
        Fit();
    };
    // Lays out once with the new goal while the panel hasn't moved yet, so that the covered area
    // is up to date when TellWhatItCovers() announces it below, ahead of the movement.
    place(aside);
    step.Stop();
    step = engine::Tween::Value<float>(Id(), aside, share, 0.25f, place,
                                       {.easing = engine::easing::CircularOut, .realTime = true});
    TellWhatItCovers();
}

void SidePanelManager::GetCurrentPanel() {
    // The answer goes out as an event, not as a return value. With no panel open there is no such
    // answer; the panel bar's Build button is switched on instead.
    if (currentPanel) return UIEvents::Trigger_CurrentPanelResponse(currentPanel->panelType);
    UIEvents::Trigger_OnPanelBarToggleClick(ButtonPanelType::Build, true);
}

}  // namespace app
