#include "app/selector/projects_panel.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/projects/project_events.h"
#include "app/selector/order_scene_project_button.h"
#include "app/selector/popup_project.h"
#include "app/selector/scene_button_thumbnail.h"
#include "app/selector/scene_render_button_thumbnail.h"
#include "app/ui/widgets/spinner.h"
#include "engine/voice.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

// --- Its parts ---

void ProjectsPanel::Build(engine::SceneObject& panel, const SelectorLayout& layout, PopupProject& selector,
                          ProjectList list) {
    auto& made = panel.Add<ProjectsPanel>();
    made.list = list;
    const auto& switches = ConfigurationInstaller::Instance().Switches();
    const bool hasTabs = switches.renderOnCloud && switches.showTeamProjects && list != ProjectList::DEMOS;

    const bool isNarrow = layout.HasTabBar();
    Piece tools = isNarrow ? Column(panel, "Tools").Gap(8).Padding({0, 0, 14, 6})
                           : Row(panel, "Tools").Gap(10).Padding({0, 0, 20, 16});
    tools.FillWidth();
    if (hasTabs) made.AddTabs(tools, selector);
    if (layout.searchWidth > 0) Space(tools);
    made.AddSearch(tools, layout.searchWidth);

    Piece place = Element(panel, "Place").Fill();
    if (made.ListsRenders())
        made.grid = SceneRenderButtonThumbnail::Build(place);
    else
        made.grid = SceneButtonThumbnail::Build(place);

    // Their words stand in line with the rest.
    Piece orders = isNarrow ? Row(tools).Padding({-OrderSceneProjectButton::SIDE, 0, 0, 0}) : tools;
    OrderSceneProjectButton::Add(orders, OrderType::date, *made.grid);
    OrderSceneProjectButton::Add(orders, OrderType::name, *made.grid);

    Piece message = Column(isNarrow ? tools : place, "Message").Gap(16).Align(Align::Center).Hidden();
    made.message = message;
    if (isNarrow) {
        message.FillWidth().Padding({0, 24});
        made.grid->ScrollAlong(tools);  // a low window has no room for both
    } else {
        message.Stretch();
    }
    made.Load();
}

void ProjectsPanel::AddTabs(Piece tools, PopupProject& selector) {
    const Theme& theme = Theme::Current();
    const engine::Color none = theme.white.WithAlpha(0);
    Piece tabs = Row(tools, "Tabs").Padding(3).Gap(2).Box(theme.light, {10});
    const bool fillsWidth = tools.Rect().Owner().Get<engine::ColumnLayout>() != nullptr;
    if (fillsWidth) tabs.FillWidth();
    const auto add = [&](const std::string& text, ProjectList shown, void (PopupProject::*show)()) {
        const bool isChosen = shown == list;
        Piece tab =
            EmptyButton(tabs, {{8, 0, {}, 0, isChosen ? engine::Shadow::Raised : engine::Shadow::None},
                               {none, theme.mediumLight, theme.mediumLight, theme.white, none},
                               {{theme.secondary, theme.ink, theme.ink, theme.ink, theme.medium}},
                               {}});
        tab.Height(44).InRow().Padding({12, 0}).Align(Align::Center);
        if (fillsWidth) tab.FillWidth();
        Text(tab, text, {14, 20, isChosen ? 700 : 600})
            .Get<engine::Label>()
            .SetOverflow(engine::Overflow::Show);
        auto& button = tab.Get<engine::Button>();
        button.SetChosen(isChosen);
        if (isChosen) chosenTab = button;
        const auto change = [&selector, show] {
            (selector.*show)();
            selector.Owner().GetBelow<ProjectsPanel>()->chosenTab->Select();
        };
        if (!isChosen) button.onClick.Add(&selector, change);
    };
    const std::string team = Localized("SEL_23", "Del equipo");
    if (ListsRenders()) {
        add(Localized("SEL_44", "Mías"), ProjectList::RENDERS, &PopupProject::ShowLoadRenderProject);
        add(team, ProjectList::TEAM_RENDERS, &PopupProject::ShowLoadTeamRenderProjects);
    } else {
        add(Localized("SEL_22", "Míos"), ProjectList::OWN, &PopupProject::ShowLoadProject);
        add(team, ProjectList::TEAM, &PopupProject::ShowLoadTeamProjects);
    }
}

void ProjectsPanel::AddSearch(Piece tools, float width) {
    Piece field = Field(tools, Localized("SEL_24", "Buscar"), engine::FieldKind::Search);
    if (width > 0) field.Width(width);
    search = field;
    search->onChange.Add(this, [this](const std::string&) { Search(); });
    UIEvents::OnRestartPopupProjectFilterPanel.Add(this, [this] { search->SetText(""); });
    // Whoever sorts a list sees all of it again, except pictures sorted by their names.
    UIEvents::OnDisableOrderByIcon.Add(this, [this](OrderType former) {
        ListsRenders() && former == OrderType::date ? Search() : search->SetText("");
    });
}

// --- What it shows ---

void ProjectsPanel::Load() {
    UIEvents::Trigger_RestartPopupProjectFilterPanel();
    grid->Clear();
    Say("");
    AddSpinner(*message);
    const engine::Ref<ProjectsPanel> self = *this;
    grid->Load(list)
        .Then([self] {
            if (self) self->ShowOrSayWhyNot();
        })
        .Catch([self](const std::string& reason) {
            if (self) self->Say(reason, Localized("SEL_34", "Reintentar"), [self] { self->Load(); });
        });
}

void ProjectsPanel::ShowOrSayWhyNot() {
    if (grid->HasAny()) {
        message->SetActive(false);
        if (!search->Text().empty()) Search();  // somebody didn't wait for the list
        return;
    }
    auto* selector = Owner().GetAbove<PopupProject>();
    switch (list) {
        case ProjectList::OWN:
            return Say(Localized("SEL_35", "Todavía no tienes proyectos. Lo que guardes aparecerá aquí."),
                       Localized("SEL_00", "Empieza un proyecto"),
                       [selector] { selector->ShowNewProject(); });
        case ProjectList::RENDERS:
            return Say(
                Localized("SEL_45",
                          "Todavía no tienes imágenes. Las que hagas de tus proyectos aparecerán aquí."),
                Localized("SEL_46", "Ver mis proyectos"), [selector] { selector->ShowLoadProject(); });
        case ProjectList::TEAM:
        case ProjectList::DEMOS:
            return Say(Localized("SEL_36", "Aquí todavía no hay proyectos."));
        case ProjectList::TEAM_RENDERS:
            return Say(Localized("SEL_47", "Aquí todavía no hay imágenes."));
    }
}

void ProjectsPanel::Search() {
    grid->FilterByProjectName(search->Text());
    ShowMatches();
}

void ProjectsPanel::ShowMatches() {
    if (!grid->HasAny()) return;
    Say(ListsRenders() ? Localized("SEL_48", "Ninguna imagen se llama así.")
                       : Localized("SEL_37", "Ningún proyecto se llama así."));
    message->SetActive(grid->ShownCount() == 0);
    if (grid->ShownCount() == 0 || search->Text().empty()) return;
    const std::string found = Localized("SEL_59", "Encontrados");
    engine::Voice::say(found + ": " + std::to_string(grid->ShownCount()));
}

void ProjectsPanel::Forget(const std::string& id) {
    if (!grid->Forget(id)) return;
    grid->HasAny() ? ShowMatches() : ShowOrSayWhyNot();
}

void ProjectsPanel::Say(const std::string& text, const std::string& buttonLabel,
                        std::function<void()> action) {
    for (engine::SceneObject* child : message->Children()) engine::Scene::DestroyNow(child);
    message->SetActive(true);
    if (!text.empty()) {
        Piece label = Text(*message, text, engine::type::Lead).MaxWidth(420).Align(Align::Center);
        label.Get<engine::Label>().SetAnnounced(true);
    }
    if (buttonLabel.empty()) return;
    Piece button = TextButton(*message, buttonLabel, Theme::Current().Secondary());
    button.Get<engine::Button>().onClick.Add(this, std::move(action));
}

}  // namespace app
