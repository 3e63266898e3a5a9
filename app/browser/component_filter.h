// The bar between the way through the catalogue and its contents: one level up, all the way, or
// only some brands.
#pragma once

#include "app/ui/panels/panel_component.h"
#include "engine/ui/build.h"

namespace app {

class ComponentFilter final : public PanelComponent {
public:
    ComponentFilter() : PanelComponent(ComponentType::ASSET_FILTER) {}

    void Build(const bool& hasBrands);
    engine::SceneObject& PlaceOfCrumbs() const { return *placeOfCrumbs; }
    engine::Button& AddButton(const char* icon, const std::string& name);

private:
    void UpdateBackButton(int level);

    int currentLevel = 0;
    engine::Ref<engine::Button> backButton, categoriesButton;
    engine::Ref<engine::SceneObject> placeOfCrumbs, bar;
};

}  // namespace app
