/*
 * Shows the open project's name and save state, and keeps both current by polling. Make puts a
 * thin line and this component into the bar, and Build creates the labels and the icon. After that
 * OnFrame compares CurrentProject with what is shown and calls Show when something differs. Build
 * has to come first, since Show writes through the references it sets.
 */
#include "app/frame/bars/project_title.h"

#include "app/core/style/edition_color.h"
#include "app/core/texts/localization_helper.h"
#include "app/home/current_project.h"

namespace app {

using namespace engine::build;

void ProjectTitle::Make(engine::SceneObject& bar) {
    const auto& theme = engine::Theme::Current();
    Element(bar, "Line").Size(1, 34).Box(theme.line);
    Column(bar, "Project").FillWidth().Add<ProjectTitle>().Build();
}

void ProjectTitle::Build() {
    const engine::Color strong = EditionColor(ApplicationColor::NavbarButtonsColor);
    const engine::Color quiet = strong.WithAlpha(ApplicationStyle::COLOR_DEFAULT_TRANSPARENCY);
    Piece title = Text(Owner(), "", {14, 18, 700, 1}).Tint(strong).FillWidth();
    title.Get<engine::Label>().SetOverflow(engine::Overflow::Ellipsis);
    name = title;
    Piece row = Row(Owner(), "State").Gap(4).FillWidth();
    icon = Symbol(row, "check", 16).Tint(quiet);
    stateName = Text(row, "", engine::type::Small).Tint(quiet).FillWidth();
    stateName->SetOverflow(engine::Overflow::Ellipsis);
    Show();
}

void ProjectTitle::OnFrame() {
    const auto& project = CurrentProject::Instance();
    // Changes outrank a stored copy, so a project that was saved and then edited counts as
    // Changed.
    const State state = project.projectHasChanges         ? State::Changed
                        : project.IsSceneSavedInBackend() ? State::Saved
                                                          : State::New;
    // Both are compared, because a rename can leave the state as it was.
    if (state == shownState && project.GetProjectName() == shownName) return;
    shownState = state;
    shownName = project.GetProjectName();
    Show();
}

void ProjectTitle::Show() {
    name->SetText(shownName.empty() ? Localized("PRO_04", "Proyecto nuevo") : shownName);
    const bool isSaved = shownState == State::Saved;
    stateName->SetText(isSaved ? Localized("POP_08", "Guardado")
                               : Localized("PRO_05", "Cambios sin guardar"));
    icon->SetName(isSaved ? "check" : "circle-dashed");
    // The label's parent is the State row, so a new project hides icon and text together, whatever
    // was set above.
    stateName->Owner().Parent()->SetActive(shownState != State::New);
}

}  // namespace app
