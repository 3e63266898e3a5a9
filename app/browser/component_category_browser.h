// A category of the catalogue's menu: a button for each thing in it that leads to something.
#pragma once

#include "app/core/settings/category_data.h"
#include "app/ui/events/object_type.h"
#include "app/ui/panels/panel_component.h"
#include "engine/ui/build.h"

namespace app {

class ComponentCategoryBrowser final : public PanelComponent {
public:
    using Category = std::shared_ptr<CategoryData>;

    ComponentCategoryBrowser() : PanelComponent(ComponentType::BROWSER) {}

    void Build(const Category& root, const ObjectType& kind);

    std::any CollectData() const override;
    void Restore(const std::any& data) override;

private:
    void FillCategory();
    engine::Routine ShowItems(Category category);
    void AddButton(const CategoryItemData& item);
    void DoButtonAction(const CategoryItemData& item);
    void JumpToLevel(int level);

    ObjectType dataType = ObjectType::NONE;
    std::vector<Category> levelData;  // from the root to the one that is shown, or that a list belongs to
    engine::Ref<engine::SceneObject> grid;
    engine::RoutineHandle fill;
    bool takesKeyboard = false;  // the button that had it has gone
};

}  // namespace app
