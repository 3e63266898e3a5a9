/*
 * Provides the building blocks of a panel and carries its components' state from one panel to a
 * later one. CollectData gathers that state by kind, and AddTo hands it back through Restore as
 * soon as a component is built.
 */
#include "app/ui/panels/panel.h"

#include "app/ui/panels/panel_status.h"

namespace app {

using namespace engine::build;

Piece Panel::ContentOf(engine::SceneObject& page) {
    const float margin = MARGIN.GetSettingByCurrentPlatform();
    // The padding is set inside the scrolling part, so it moves with the content.
    return Piece(Inside(Scroll(page, "Content"))).Padding({margin, margin, 4, margin}).Gap(24);
}

Piece Panel::ActionsOf(engine::SceneObject& page) {
    Piece actions = Row(page, "Actions").FillWidth().Gap(10);
    return actions.Padding({MARGIN.GetSettingByCurrentPlatform(), 14}).Edge(engine::Align::Top);
}

Piece Panel::AddSection(engine::SceneObject& content, const std::string& title) {
    Piece section = Column(content, title).FillWidth().Gap(10);
    section.Add<engine::ElementGroup>().SetName(title);
    Text(section, title, engine::type::SectionTitle);
    return section;
}

std::shared_ptr<PanelStatus> Panel::CollectData() const {
    auto status = std::make_shared<PanelStatus>();
    status->type = panelType;
    // Hidden components count too, as a component may have been switched off by its kind. Of two
    // of one kind, the one visited last is kept.
    for (const auto* component : Owner().GetAllBelow<PanelComponent>(engine::Inactive::Include)) {
        std::any data = component->CollectData();
        if (data.has_value()) status->componentStatus[component->myType] = std::move(data);
    }
    return status;
}

// Without a saved status, or without an entry for this kind, the component stays as Build left it.
void Panel::Restore(PanelComponent& component) const {
    if (!savedStatus) return;
    const auto found = savedStatus->componentStatus.find(component.myType);
    if (found != savedStatus->componentStatus.end()) component.Restore(found->second);
}

}  // namespace app
