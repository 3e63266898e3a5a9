// The materials of a category or a search, two in a row.
#pragma once

#include <functional>

#include "app/catalogue/catalogue_lists.h"
#include "app/ui/events/object_type.h"
#include "app/ui/panels/panel_component.h"
#include "engine/ui/build.h"

namespace app {

class ComponentMaterialList final : public PanelComponent {
public:
    ComponentMaterialList() : PanelComponent(ComponentType::ASSET_LIST) {}

    void Build(const ObjectType& floorOrWall);

private:
    const MaterialJsonList& Materials() const;
    void Show(std::function<void()> newFilter);
    void Fill(bool fromTop);
    void FillRow(int row, engine::SceneObject& object);

    ObjectType type = ObjectType::WALL;
    std::function<void()> filter;  // has the catalogue look for what is shown
    engine::Ref<engine::RowList> rows;
    engine::Ref<engine::SceneObject> nothingFound;
};

}  // namespace app
