// The materials that a floor or a wall can have, two in a row, and what finds one by its name.
#pragma once

#include "app/catalogue/catalogue_lists.h"
#include "app/ui/panels/panel_component.h"
#include "app/view/materials/wall_floor_material_controller.h"
#include "engine/ui/build.h"

namespace app {

class ComponentMaterialList final : public PanelComponent {
public:
    ComponentMaterialList() : PanelComponent(ComponentType::ASSET_LIST) {}

    void Build(const PaintedSurface& surface);

private:
    void Search(const std::string& text);
    const MaterialJsonList& Materials() const;
    void FillRow(int row, engine::SceneObject& object);
    void MarkCurrent();

    WallFloorMaterialController controller;
    engine::Ref<engine::RowList> rows;
    engine::Ref<engine::SceneObject> nothingFound;
};

}  // namespace app
