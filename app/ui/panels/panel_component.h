// A part that several panels have, or that others hide, show and restore by its kind.
#pragma once

#include <any>

#include "app/ui/events/component_type.h"
#include "engine/object/component.h"

namespace app {

// A kind has a Build(…) that takes its data and fills the element that it stands on.
class PanelComponent : public engine::Component {
public:
    explicit PanelComponent(ComponentType type) : myType(type) {}

    const ComponentType myType;

    // What it wants back when its panel is built again, in a form of its own; empty: nothing.
    virtual std::any CollectData() const { return {}; }
    virtual void Restore(const std::any&) {}

    void OnCreated() override;  // listens to whoever shows and hides components by their kind
};

}  // namespace app
