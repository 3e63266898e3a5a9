/*
 * Fills a panel with what a floor or wall can be given: search, filter, wall types, the switch for
 * applying to all, categories and the material list. Populate first makes the surface the
 * controller's target, because the parts added after it work on that target. A new wall type is
 * asked for through a job, not set directly; OnFrame sees that the wall's type is no longer the
 * shown one and has the panel opened again.
 */
#include "app/browser/materials/panel_materials.h"

#include "app/browser/component_bread_crumbs.h"
#include "app/browser/component_category_browser.h"
#include "app/browser/component_filter.h"
#include "app/browser/component_search.h"
#include "app/browser/materials/apply_all_material_toggle.h"
#include "app/browser/materials/component_material_list.h"
#include "app/browser/materials/option_row.h"
#include "app/browser/materials/surface_names.h"
#include "app/catalogue/categories.h"
#include "app/catalogue/data_provider.h"
#include "app/commands/job_manager.h"
#include "app/commands/walls/wall_type_change_job_command.h"
#include "app/core/texts/localization_helper.h"
#include "app/editing/painting/wall_floor_material_controller.h"
#include "app/home/rooms/wall_type_controller.h"
#include "app/home/shell/wall_entity.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/panels/component_header.h"
#include "app/view/material_events.h"

namespace app {

// Low walls have no cornice, and where nobody lives there is nothing but the wall itself.
static std::shared_ptr<CategoryData> CategoriesFor(const PaintedSurface& surface, PanelType panel) {
    // A copy, so that the erasing below leaves the list behind CategoriesOf as it is.
    const auto categories = std::make_shared<CategoryData>(*CategoriesOf(panel));
    std::erase_if(categories->items, [&](const CategoryItemData& item) {
        if (item.actionType != CategoryAction::OPEN_PANEL) return false;
        if (item.panelType == PanelType::MATERIAL_PAINT &&
            DataProvider::Instance().allPaintMaterialsData->materialsInfo.empty())
            return true;
        // Of the entries that open a panel, only paint stays here, and that only while the
        // catalogue has paints. Entries with another action have already been kept above.
        if (panel == PanelType::MATERIAL_WALL) return item.panelType != PanelType::MATERIAL_PAINT;
        return item.panelType == PanelType::CEILING_CORNICES_WALL &&
               !WallTypeController::HasWallTypeCeilingMoldings(*surface.GetWall());
    });
    return categories;
}

// Gives back the material that new floors and walls have; it is there while there is something to give back.
static void AddCleanButton(ComponentFilter& filter) {
    engine::Button& clean = filter.AddButton("eraser", Localized("MAT_16", "Limpiar"));
    const auto controller = WallFloorMaterialController::Instance();
    const auto show = [&clean, controller] { clean.Owner().SetActive(!controller->HasDefaultMaterial()); };
    clean.onClick.Add(&filter, [controller] { controller->SetDefaultMaterial(); });
    UIEvents::OnCleanButtonConfiguration.Add(&filter, show);
    JobManager::Instance()->onEdited.Add(&filter, show);
    // The events cover later changes only, so the first state is set by hand.
    show();
}

void PanelMaterials::AddWallTypes() {
    // OnFrame compares the wall with this value, so it has to be read whenever the row is built.
    shownType = WallTypeController::GetWallType(*surface.GetWall());
    const float margin = MARGIN.GetSettingByCurrentPlatform();
    engine::build::Piece place = engine::build::Row(Owner()).FillWidth();
    OptionRow& types =
        OptionRow::Make(place.Padding({margin, margin, 0, 8}),
                        {Localized("MAT_32", "Pared alta"), Localized("MAT_33", "Muro de 1 m")});
    // The bool serves as the index: Exterior gives 1, the second option, and any other type gives
    // 0. The handler below maps them back in the same way.
    types.Show(shownType == WallType::Exterior);
    types.onChoose.Add(this, [this](int index) {
        // GetWall is dereferenced below, so a choice for a surface that is gone ends here.
        if (!surface.IsThere()) return;
        const WallType type = index == 0 ? WallType::Default : WallType::Exterior;
        JobManager::Instance()->AddJob(std::make_shared<WallTypeChangeJobCommand>(
            *surface.GetWall(), type, WallTypeChangeJobCommand::WhatHangs::StaysWhereItFits));
    });
}

// Other walls have other categories. Undo and redo change the type, too.
void PanelMaterials::OnFrame() {
    if (surface.IsFloor() || IsAboutNothing()) return;
    if (WallTypeController::GetWallType(*surface.GetWall()) != shownType)
        UIEvents::Trigger_OpenPanel(container, panelType, {surface});
}

void PanelMaterials::Populate(const Options& args) {
    surface = OptionAt<PaintedSurface>(args, 0);
    const auto controller = WallFloorMaterialController::Instance();
    // Has to be asked before SetTarget replaces the old target. The setting for all walls survives
    // only if the same wall is shown again; with another wall, or with a floor, it starts switched
    // off.
    const bool isBackFromPaints = controller->GetTarget() == surface;
    controller->SetTarget(surface, isBackFromPaints && !surface.IsFloor() && controller->IsAllMaterial());
    const ObjectType kind = surface.IsFloor() ? ObjectType::FLOOR : ObjectType::WALL;
    Add<ComponentHeader>(surface.IsFloor() ? Localized("MAT_01", "Materiales de suelo")
                                           : Localized("MAT_02", "Materiales de pared"));
    Add<ComponentSearch>(Localized("MAT_03", "Buscar materiales"));
    auto& filter = Add<ComponentFilter>(false);
    AddTo<ComponentBreadCrumbs>(filter.PlaceOfCrumbs(), NameOf(surface));
    AddCleanButton(filter);
    if (!surface.IsFloor()) AddWallTypes();  // of this wall alone
    AddApplyAllMaterialToggle(
        engine::build::Row(Owner()).FillWidth().Padding({MARGIN.GetSettingByCurrentPlatform(), 0}));
    Add<ComponentCategoryBrowser>(CategoriesFor(surface, panelType), kind);
    Add<ComponentMaterialList>(kind);
}

}  // namespace app
