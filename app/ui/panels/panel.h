// The base of every panel: what they all have, and how they are put together.
#pragma once

#include "app/core/options.h"
#include "app/core/settings/panel_container.h"
#include "app/core/settings/panel_type.h"
#include "app/core/settings/view_settings.h"
#include "app/ui/panels/panel_component.h"
#include "engine/ui/build.h"

namespace app {

struct PanelStatus;

// Each opening makes a new one, which lives until the next panel takes its place. What it listens to, it
// listens to on its own behalf, so that it ends with it.
class Panel : public engine::Component {
public:
    static constexpr ViewSettings<float> MARGIN{.Tablet = 16, .Mobile = 16, .Desktop = 20};

    PanelType panelType = PanelType::NONE;
    PanelContainer container = PanelContainer::SIDE;
    std::shared_ptr<const PanelStatus> savedStatus;  // of an earlier one of its type, or null

    // Its elements from top to bottom. The arguments are those of the opener.
    virtual void Populate(const Options& args) = 0;

    std::shared_ptr<PanelStatus> CollectData() const;

protected:
    using Piece = engine::build::Piece;

    // Across the panel, below what is there already; or elsewhere in it.
    template <class Component, class... Data>
    Component& Add(const Data&... data) {
        return AddTo<Component>(Owner(), data...);
    }
    template <class Component, class... Data>
    Component& AddTo(engine::SceneObject& parent, const Data&... data) {
        Piece place = engine::build::Column(parent, "Component").FillWidth();
        Component& component = place.Add<Component>();
        component.Build(data...);
        Restore(component);
        return component;
    }
    // The rest of the panel, which scrolls; then, below it, a row for what can always be done.
    Piece AddContent();
    Piece AddActions();
    // A part of the content with a title of its own.
    static Piece AddSection(engine::SceneObject& content, const std::string& title);

private:
    void Restore(PanelComponent& component) const;
};

}  // namespace app
