/*
 * Keeps a stack of full pages over the editor, of which only the newest is visible. Pages are made
 * from templates registered by type, inside a common frame with a bar and a scroll area. That
 * frame is built for the first page and destroyed with the last, and the editor's own bars are
 * hidden in between.
 */
#include "app/ui/pages/complete_panel_manager.h"

#include "app/core/keys.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/events/bar_events.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/events/editing_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/layers.h"
#include "app/ui/loading.h"
#include "app/ui/popups/popup_manager.h"
#include "app/ui/widgets/menu_logo.h"
#include "engine/input/input.h"
#include "engine/time/log.h"
#include "engine/ui/interface.h"
#include "engine/ui/safe_area.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Interface;
using engine::Theme;

void CompletePanelManager::OnCreated() {
    UIEvents::OnKillAnyOpenPanel.Add(this, &CompletePanelManager::CloseAllPanels);
}

// On a duplicate the first template stays and the new one is only reported.
void CompletePanelManager::AddTemplate(CompletePanelType type, Template make) {
    if (!completeViewsPanels.emplace(type, make).second)
        engine::Log::Error("There are two pages of type " + std::to_string(static_cast<int>(type)));
}

// --- Opening and closing ---

void CompletePanelManager::OpenPanel(CompletePanelType type, bool closeLastOpened, const Options& args) {
    // Looked up before anything is closed, so a type without a template fails while the open pages
    // are still untouched.
    const Template make = completeViewsPanels.at(type);
    if (closeLastOpened) CloseLastPanel();
    // Also true if the only page has just been closed: its frame went with it, and the scroll area
    // must exist before the page is made.
    if (panelInstancies.empty()) EnableContent(true);
    CompleteView& view = make(Column(scroll->Content()->Owner(), "View").FillWidth().Align(Align::Top));
    view.completePanelType = type;
    // On the stack before it is set up, so GetCurrentPanel already gives this page while it is
    // being filled.
    panelInstancies.push_back(view);
    view.InitializeView();
    view.Populate(args);
    SetScrollContent();
}

void CompletePanelManager::CloseLastPanel() {
    if (!panelInstancies.empty()) Close(panelInstancies.size() - 1);
}

void CompletePanelManager::ClosePanel(CompletePanelType type) {
    // Goes from the newest down: of two pages of the same type, the upper one is closed.
    for (size_t i = panelInstancies.size(); i-- > 0;) {
        if (panelInstancies[i]->completePanelType == type) return Close(i);
    }
}

void CompletePanelManager::CloseAllPanels() {
    while (!panelInstancies.empty()) CloseLastPanel();
}

void CompletePanelManager::Close(size_t index) {
    CompleteView& view = *panelInstancies[index];
    // Has to be known before the entry is erased, which changes the size.
    const bool wasShown = index + 1 == panelInstancies.size();
    panelInstancies.erase(panelInstancies.begin() + static_cast<ptrdiff_t>(index));
    view.DestroyView();
    engine::Scene::Destroy(&view.Owner());
    if (panelInstancies.empty()) return EnableContent(false);
    // Closing a page further down leaves the visible one alone, along with its scroll position.
    if (wasShown) SetScrollContent();
}

CompleteView* CompletePanelManager::GetCurrentPanel() const {
    return panelInstancies.empty() ? nullptr : panelInstancies.back().Get();
}

// Needs at least one page, since GetCurrentPanel is used without a check.
void CompletePanelManager::SetScrollContent() {
    for (const auto& view : panelInstancies) view->Owner().SetActive(view.Get() == GetCurrentPanel());
    scroll->SetPosition({0, 1});
    Interface::Select(GetCurrentPanel()->Owner().GetBelow<engine::Button>());
}

// --- What all pages lie in ---

void CompletePanelManager::EnableContent(bool enable) {
    UIEvents::Trigger_ShowHideZoomPanel(!enable);
    UIEvents::Trigger_ShowHideCameraBar(!enable, {});
    UIEvents::Trigger_ShowHidePanelBar(!enable);
    if (enable) {
        // The keys of what was selected would still reach it.
        SceneEvents::Trigger_IdleEditing();
        SceneEvents::Trigger_Deselect();
        return MakeContent();
    }
    // Has to come before the destruction, while the content can still be handed over.
    Interface::Leave(*content);
    engine::Scene::Destroy(content.Get());
}

void CompletePanelManager::MakeContent() {
    const Theme& theme = Theme::Current();
    Piece cover = Element(Owner(), "Page").Stretch().Box(theme.white);
    cover.Add<engine::ElementGroup>().SetModal(true);
    content = cover;
    // The safe area applies to this inner column only, so the white ground reaches the edges of
    // the screen.
    Piece page = Column(cover).Stretch();
    page.Add<engine::SafeArea>();

    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    Piece bar = Row(page, "Bar").FillWidth().Height(TOP_BAR_HEIGHT.GetSettingByCurrentPlatform());
    bar.Padding({isPhone ? 4.f : 12.f, isPhone ? 4.f : 16.f, 0, 0}).Edge(Align::Bottom);
    Piece zelmoraLogoButton =
        EmptyButton(bar, theme.Quiet()).Height(44).InRow().Padding({12, 0}).Align(Align::Left);
    zelmoraLogoButton.Called(Localized("USR_00", "Volver al proyecto"));
    AddMenuLogo(zelmoraLogoButton);
    Space(bar);
    Piece cross = IconButton(bar, "x", Localized("POP_56", "Cerrar"));
    scroll = Scroll(page, "Views");

    // The logo leads back to the project through all pages, the cross only to the page below.
    zelmoraLogoButton.Get<engine::Button>().onClick.Add(this, &CompletePanelManager::CloseAllPanels);
    cross.Get<engine::Button>().onClick.Add(this, &CompletePanelManager::CloseLastPanel);
}

void CompletePanelManager::OnFrame() {
    // Popups and the loading overlay lie above the pages. While one is there the key isn't taken,
    // so it is left for them.
    const bool isInFront = GetCurrentPanel() && !PopupManager::isAnyPopupOpened && !Loading::isCovering;
    if (isInFront && keys::LEAVE.Take()) CloseLastPanel();
}

}  // namespace app
