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
    // On a phone, so that the home stays in sight. People pull up what matters less.
    virtual bool OpensLow() const { return false; }
    // What it is about isn't selected any more, after an undo for instance: it closes.
    virtual bool IsAboutNothing() const { return false; }

    std::shared_ptr<PanelStatus> CollectData() const;

    // What a panel, or a page of it, consists of below its header: a part that scrolls and, below that, a row
    // for what can always be done.
    static engine::build::Piece ContentOf(engine::SceneObject& page);
    static engine::build::Piece ActionsOf(engine::SceneObject& page);
    // A part of the content with a title of its own.
    static engine::build::Piece AddSection(engine::SceneObject& content, const std::string& title);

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
    Piece AddContent() { return ContentOf(Owner()); }
    Piece AddActions() { return ActionsOf(Owner()); }

private:
    void Restore(PanelComponent& component) const;
};

}  // namespace app
