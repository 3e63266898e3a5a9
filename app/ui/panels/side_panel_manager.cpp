/*
 * Registers the panels that can open beside the home and decides where their shared frame stands.
 * MakeFrame builds the frame and docks it through DockFrame; FitToBars docks it again when the
 * walk options come or go, and OnFrame reshapes it when a phone is turned. Both of these end by
 * passing the new place to SetOpenPosition, so that the open position matches the frame.
 */
#include "app/ui/panels/side_panel_manager.h"

#include "app/browser/materials/panel_materials.h"
#include "app/browser/materials/panel_molding.h"
#include "app/browser/materials/panel_paint.h"
#include "app/browser/panel_catalogue.h"
#include "app/browser/panel_inspector.h"
#include "app/render/panel/panel_render.h"
#include "app/ui/bars/bar_events.h"
#include "app/ui/bars/panel_bar.h"
#include "app/ui/bars/top_bar.h"
#include "app/ui/panels/panel_build.h"
#include "app/ui/panels/panel_environment.h"
#include "app/ui/panels/panel_events.h"
#include "app/ui/panels/panel_ruler.h"
#include "app/ui/panels/panel_status.h"
#include "app/view/cameras/camera_events.h"
#include "app/view/cameras/free_view.h"

namespace app {

using namespace engine::build;
using engine::Align;

static constexpr float HEIGHT_ON_PHONE = 430;

// The base class is set up before the types are registered. Several types share one class, such as
// PanelMaterials for walls and floors.
void SidePanelManager::OnCreated() {
    PanelsManager::OnCreated();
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
    // Turned round: while the walk options are visible, the bars are not there.
    UIEvents::OnShowWalkModeOptions.Add(this, [this](bool isVisible) { FitToBars(!isVisible); });
    UIEvents::OnGetCurrentPanel.Add(this, &SidePanelManager::GetCurrentPanel);
    UIEvents::OnSetPanelStatus.Add(this, [this](auto& status) { panelStatus = status; });
    UIEvents::OnRemoveStatus.Add(this, [this] { panelStatus = nullptr; });
}

// On a phone the frame is a strip along the bottom, lifted by the panel bar. Elsewhere it is a
// column on the right that leaves room for the panel bar at its side and the top bar above.
// Without the bars these distances are 0 and it reaches the edges.
static void DockFrame(Piece frame, bool besideBars) {
    const float topBar = besideBars ? TopBarComponent::HEIGHT.GetSettingByCurrentPlatform() : 0;
    const float panelBar = besideBars ? PanelBarComponent::THICKNESS.GetSettingByCurrentPlatform() : 0;
    if (CurrentPlatform() == BuildPlatform::Mobile) {
        frame.Dock(Align::Bottom, HEIGHT_ON_PHONE, {0, 0, 0, panelBar});
    } else {
        frame.Dock(Align::Right, SidePanelManager::WIDTH.GetSettingByCurrentPlatform(),
                   {0, panelBar, topBar, 0});
    }
}

// Where they have left, on a walk, the panel takes their place. The way out stays above its content.
void SidePanelManager::FitToBars(bool areThere) {
    constexpr float WAY_OUT = 80;
    DockFrame(Piece(frame->Owner()), areThere);
    // The 80 is kept free just on a walk and off the phone, where the column reaches up to the way
    // out. A phone's sheet stays at the bottom and needs none.
    SetTop(areThere || CurrentPlatform() == BuildPlatform::Mobile ? 0 : WAY_OUT);
    // Read after docking, which is what moves the frame.
    SetOpenPosition(frame->AnchoredPosition());
}

Piece SidePanelManager::MakeFrame() {
    const auto& theme = engine::Theme::Current();
    // The frame stands in an element fitted to the safe area, so its docking is measured from
    // there and not from the screen's edges.
    Piece place = Element(Owner(), "Place").Stretch();
    engine::Canvas::FitToSafeArea(place.Rect());
    Piece frame = Element(place, "Side panel");
    if (CurrentPlatform() != BuildPlatform::Mobile) {
        DockFrame(frame, true);
        frame.Add<CoversView>().from = ScreenEdge::Right;
        return frame.Box(theme.white).Edge(Align::Left);
    }
    // Its lower corners are behind the bar.
    constexpr float RADIUS = 20;
    // The pivot is at the middle of the lower edge, so a change of size in OnFrame grows the sheet
    // upwards and evenly to both sides. OnFrame's sideways position counts on this too.
    frame.Rect().SetPivot({0.5f, 0});
    DockFrame(frame, true);
    frame.Add<CoversView>().from = ScreenEdge::Bottom;
    // Reaches 20 below the frame, as far as its corners are round.
    Element(frame, "Sheet")
        .Stretch({0, 0, 0, -RADIUS})
        .Box(theme.white, {RADIUS, 0, engine::Color::Clear(), 0, engine::Shadow::Floating});
    return frame;
}

// A phone that lies on its side has its panel beside the home, and less room between the bars.
void SidePanelManager::OnFrame() {
    if (CurrentPlatform() != BuildPlatform::Mobile) return;
    const engine::Vector2 screen = frame->Parent()->Size();
    // A square screen counts as upright.
    const bool isOnItsSide = screen.x > screen.y;
    const float room = screen.y - TopBarComponent::HEIGHT.Mobile - PanelBarComponent::THICKNESS.Mobile;
    // The height is 430 or, on a low screen, what the two bars leave. Upright, the sheet takes the
    // whole width.
    const engine::Vector2 size{isOnItsSide ? WIDTH.Desktop : screen.x, std::min(HEIGHT_ON_PHONE, room)};
    // Nothing is set while the size fits. After FitToBars has docked the frame afresh, a differing
    // size is put right here in the next frame.
    if (frame->Size() == size) return;
    frame->SetSize(size);
    frame->Get<CoversView>()->from = isOnItsSide ? ScreenEdge::Right : ScreenEdge::Bottom;
    // Moves the sheet from the middle to the right edge: 384 wide on a screen of 800, it goes 208
    // to the right, so its centre is at 608 and its edge at 800. Upright this comes to 0.
    SetOpenPosition({(screen.x - size.x) / 2, frame->AnchoredPosition().y});
}

// With a panel open, its type is sent as the answer. With none, no answer is sent from here; the
// Build button of the bar is switched on instead.
void SidePanelManager::GetCurrentPanel() {
    if (currentPanel) return UIEvents::Trigger_CurrentPanelResponse(currentPanel->panelType);
    UIEvents::Trigger_OnPanelBarToggleClick(ButtonPanelType::Build, true);
}

}  // namespace app
