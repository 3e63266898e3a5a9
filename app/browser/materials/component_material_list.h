// The materials of a category or a search, two in a row.
#pragma once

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
    void Show();
    void FillRow(int row, engine::SceneObject& object);

    ObjectType type = ObjectType::WALL;
    engine::Ref<engine::RowList> rows;
    engine::Ref<engine::SceneObject> nothingFound;
};

}  // namespace app
