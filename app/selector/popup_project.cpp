/*
 * The project selector's page: a menu beside or below a place that holds one panel at a time.
 * Build makes the frame, and Populate then reads the request and opens the first panel. The Show
 * methods go through OpenPanel, which replaces the old panel and remembers the method in shown.
 * When the width calls for another layout, OnAfterFrame rebuilds the whole page and calls that
 * method again.
 */
#include "app/selector/popup_project.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/editing/edition_manager.h"
#include "app/home/scene_events.h"
#include "app/net/accounts/sign_in_page.h"
#include "app/projects/autosave_cycle.h"
#include "app/projects/project_selector.h"
#include "app/selector/new_project_panel.h"
#include "app/selector/open_by_code_panel.h"
#include "app/selector/projects_panel.h"
#include "app/ui/widgets/menu_logo.h"
#include "engine/physics/physics.h"
#include "engine/ui/interface.h"
#include "engine/ui/safe_area.h"

namespace app {

using namespace engine::build;
using engine::Align;

// --- The page ---

void PopupProject::Build() {
    Piece(Owner()).Box(engine::Theme::Current().white);
    BuildPage();
}

// Runs again on a change of layout, so it first removes what an earlier run made, the open panel
// included. The caller has to open a panel afterwards.
void PopupProject::BuildPage() {
    for (engine::SceneObject* child : Owner().Children()) engine::Scene::DestroyNow(child);
    layout = &SelectorLayout::For(Get<engine::RectTransform>()->Size().x);

    Piece page = Element(Owner(), "Page").Stretch();
    page.Add<engine::SafeArea>();
    if (layout->HasTabBar()) {
        page.InColumn();
        // Order of creation is order on the page: here the place comes first and the menu ends up
        // below it, while in the row the menu comes first and stands at its side.
        place = Element(page, "Place").Fill();
        menu = SelectorMenu::Make(page, *layout);
    } else {
        page.InRow();
        menu = SelectorMenu::Make(page, *layout);
        AddMenuLogo(Row(menu->Owner()).Padding({12, 12, 0, 26}));
        place = Element(page, "Place").Fill();
    }
    AddMenuEntries();
    // With a tab bar the account is at the end of the new project panel instead.
    if (!layout->HasTabBar()) AddAccount(menu->Owner(), *layout, [this] { DoLogout(); });
}

void PopupProject::AddMenuEntries() {
    // The lambda keeps a pointer to the Show method, and the button is stored because OpenPanel
    // needs it to highlight the entry.
    const auto add = [this](engine::Ref<engine::Button>& button, const SelectorMenu::Entry& entry,
                            Show show) { button = menu->Add(entry, [this, show] { (this->*show)(); }); };
    add(newProjectButton, {"file-plus", Localized("SEL_01", "Nuevo proyecto"), Localized("SEL_02", "Nuevo")},
        &PopupProject::ShowNewProject);
    add(demoProjectButton,
        {"squares-four", Localized("SEL_03", "Proyectos de ejemplo"), Localized("SEL_04", "Ejemplos")},
        &PopupProject::ShowDemoProject);
    add(loadProjectButton,
        {"folder-open", Localized("SEL_05", "Mis proyectos"), Localized("SEL_06", "Proyectos")},
        &PopupProject::ShowLoadProject);
    // With renders the team's projects are a tab beside the own ones.
    if (ConfigurationInstaller::Instance().Switches().renderOnCloud) {
        // Either this button or loadTeamProjectsButton is made. Populate and ShowLoadTeamProjects
        // test the two references to find out which entries the menu has.
        add(loadRendersButton,
            {"images", Localized("SEL_42", "Mis imágenes"), Localized("SEL_43", "Imágenes")},
            &PopupProject::ShowLoadRenderProject);
    } else {
        add(loadTeamProjectsButton,
            {"users-three", Localized("SEL_07", "Proyectos del equipo"), Localized("SEL_08", "Equipo")},
            &PopupProject::ShowLoadTeamProjects);
    }
    add(openByCodeButton, {"hash", Localized("SEL_09", "Abrir por código"), Localized("SEL_10", "Código")},
        &PopupProject::ShowOpenByCode);
}

void PopupProject::Populate(const Options& args) {
    // The editor is brought to rest before a panel appears: no physics, no edition in progress and
    // no autosave cycle running behind the page.
    engine::Physics::SetSimulating(false);
    EditionManager::Instance()->SetIdleState();
    SceneEvents::Trigger_AssetDeleted({});
    AutosaveCycle::Instance()->StopAutosaveCycle();

    const SelectorRequest request(args);
    // Has to be set before a Show method is called, since OpenPanel reads it to decide on the
    // close button.
    canClose = request.canClose;
    changes = request.changes;
    switch (request.page) {
        case SelectorPage::NEW_PROJECT:
            return ShowNewProject();
        case SelectorPage::OWN_PROJECTS:
            return ShowLoadProject();
        case SelectorPage::EXAMPLES:
            return ShowDemoProject();
        case SelectorPage::BY_CODE:
            return ShowOpenByCode();
        case SelectorPage::RENDERS:
            // Without an entry for renders there would be nothing to highlight, so such a request
            // opens the new project panel.
            return loadRendersButton ? ShowLoadRenderProject() : ShowNewProject();
    }
}

void PopupProject::OnAfterFrame() {
    // Compares addresses, not contents: SelectorLayout::For gives back a reference to a shared
    // layout, and widths that lead to the same one need no rebuild.
    if (layout == &SelectorLayout::For(Get<engine::RectTransform>()->Size().x)) return;
    std::vector<std::string> typed;
    // The texts are copied out now because BuildPage destroys the fields.
    for (auto* field : currentPanel->GetAllBelow<engine::InputField>()) typed.push_back(field->Text());
    BuildPage();
    (this->*shown)();
    // Each panel has the same fields in all layouts.
    const auto fields = currentPanel->GetAllBelow<engine::InputField>();
    // Fields are matched by position. The smaller count is the limit, so a panel with fewer fields
    // than before is not read past its end.
    for (size_t i = 0; i < std::min(fields.size(), typed.size()); ++i) fields[i]->SetText(typed[i]);
}

// --- Its panels ---

Piece PopupProject::OpenPanel(Show panel, const engine::Ref<engine::Button>& entry,
                              const std::string& heading) {
    // Kept so that OnAfterFrame can open the same panel again after a rebuild.
    shown = panel;
    menu->Highlight(entry.Get());
    // Gone at once, so the old and the new panel do not share the place. There is none on the
    // first call.
    if (currentPanel) engine::Scene::DestroyNow(currentPanel.Get());
    if (!engine::Interface::Selected()) entry->Select();  // the keyboard was in the panel that is gone

    Piece opened = Column(*place, "Panel").Stretch().Padding(layout->margin);
    currentPanel = opened;
    // The 44 at the right keeps a long heading clear of the close button, which is pinned to the
    // corner.
    Text(Row(opened).FillWidth().Padding({0, 44, 0, 0}), heading, layout->title).FillWidth();
    if (canClose) {
        // Outside the group, so the column does not give it a row of its own and the pin decides
        // where it stands.
        closeButton = IconButton(opened, "x", Localized("SEL_12", "Cerrar y volver al proyecto"))
                          .OutsideGroup()
                          .Pin(Align::TopRight, layout->cross);
        closeButton->onClick.Add(this, &PopupProject::ClosePopup);
    }
    return opened;
}

void PopupProject::ShowNewProject() {
    Piece panel = OpenPanel(&PopupProject::ShowNewProject, newProjectButton,
                            Localized("SEL_00", "Empieza un proyecto"));
    BuildNewProjectPanel(panel, *layout, *this);
}

void PopupProject::ShowDemoProject() {
    Piece panel = OpenPanel(&PopupProject::ShowDemoProject, demoProjectButton,
                            Localized("SEL_03", "Proyectos de ejemplo"));
    ProjectsPanel::Build(panel, *layout, *this, ProjectList::DEMOS);
}

void PopupProject::ShowLoadProject() {
    Piece panel =
        OpenPanel(&PopupProject::ShowLoadProject, loadProjectButton, Localized("SEL_05", "Mis proyectos"));
    ProjectsPanel::Build(panel, *layout, *this, ProjectList::OWN);
}

void PopupProject::ShowLoadTeamProjects() {
    // Without a menu entry of its own the team's list counts as a tab of the own projects, and
    // borrows their entry and heading.
    const bool isTab = !loadTeamProjectsButton;
    Piece panel =
        OpenPanel(&PopupProject::ShowLoadTeamProjects, isTab ? loadProjectButton : loadTeamProjectsButton,
                  isTab ? Localized("SEL_05", "Mis proyectos") : Localized("SEL_07", "Proyectos del equipo"));
    ProjectsPanel::Build(panel, *layout, *this, ProjectList::TEAM);
}

void PopupProject::ShowLoadRenderProject() {
    Piece panel = OpenPanel(&PopupProject::ShowLoadRenderProject, loadRendersButton,
                            Localized("SEL_42", "Mis imágenes"));
    ProjectsPanel::Build(panel, *layout, *this, ProjectList::RENDERS);
}

// Shares entry and heading with ShowLoadRenderProject and differs in the list. Being a method of
// its own, it lets shown bring back the team's renders, not the user's, after a change of layout.
void PopupProject::ShowLoadTeamRenderProjects() {
    Piece panel = OpenPanel(&PopupProject::ShowLoadTeamRenderProjects, loadRendersButton,
                            Localized("SEL_42", "Mis imágenes"));
    ProjectsPanel::Build(panel, *layout, *this, ProjectList::TEAM_RENDERS);
}

void PopupProject::ShowOpenByCode() {
    Piece panel =
        OpenPanel(&PopupProject::ShowOpenByCode, openByCodeButton, Localized("SEL_09", "Abrir por código"));
    OpenByCodePanel::Build(panel, *this);
}

}  // namespace app
