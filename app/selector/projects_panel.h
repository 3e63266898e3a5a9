// A list of projects or renders with its tools, and what stands in its place while there is nothing to show.
#pragma once

#include "app/projects/project_scene_loader.h"
#include "app/selector/selector_layout.h"
#include "engine/ui/build.h"

namespace app {

class ButtonThumbnail;
class PopupProject;

class ProjectsPanel : public engine::Component {
public:
    static void Build(engine::SceneObject& panel, const SelectorLayout& layout, PopupProject& selector,
                      ProjectList list);
    void Load();
    void Forget(const std::string& id);  // has been deleted

private:
    using Piece = engine::build::Piece;
    void AddTabs(Piece tools, PopupProject& selector);
    void AddSearch(Piece tools, float width);
    bool ListsRenders() const { return list == ProjectList::RENDERS || list == ProjectList::TEAM_RENDERS; }
    void ShowOrSayWhyNot();
    // In place of the grid; a button that does something about it, where it has a label.
    void Say(const std::string& text, const std::string& buttonLabel = {}, std::function<void()> action = {});
    void Search();
    void ShowMatches();

    ProjectList list{};
    engine::Ref<ButtonThumbnail> grid;
    engine::Ref<engine::SceneObject> message;
    engine::Ref<engine::InputField> search;
    engine::Ref<engine::Button> chosenTab;
};

}  // namespace app
