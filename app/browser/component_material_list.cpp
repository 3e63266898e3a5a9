/*
 * Offers the materials for one floor or wall and marks the one it has. Search() has the catalogue
 * filter its current list, which Materials() reads and FillRow() spreads over the tiles. A chosen
 * material reaches the controller through OnSetMaterial, and the mark follows once the job manager
 * reports an edit.
 */
#include "app/browser/component_material_list.h"

#include "app/browser/material_tile.h"
#include "app/catalogue/data_provider.h"
#include "app/commands/job_manager.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/panels/panel.h"
#include "app/view/materials/material_events.h"

namespace app {

using namespace engine::build;

static constexpr float ROW_HEIGHT = 132, GAP = 12;
static constexpr size_t TILES_A_ROW = 2;

void ComponentMaterialList::Build(const PaintedSurface& surface) {
    // Set before everything else, because the search, the list and the mark all ask the controller
    // for its target.
    controller.SetTarget(surface);
    const float margin = Panel::MARGIN.GetSettingByCurrentPlatform();
    Piece place = Piece(Owner()).Fill().Gap(8);

    Piece search = Row(place, "Search").FillWidth().Padding({margin, 0});
    const std::string placeholder = LocalizationHelper::TextOr("MAT_03", "Buscar materiales");
    engine::Ref<engine::InputField> field = Field(search, placeholder, engine::FieldKind::Search);
    field->onChange.Add(this, &ComponentMaterialList::Search);

    Piece all = Row(place, "Apply to all").FillWidth().Padding({margin, 0});
    const std::string text = surface.IsFloor()
                                 ? LocalizationHelper::TextOr("MAT_04", "Aplicar a todas las habitaciones")
                                 : LocalizationHelper::TextOr("MAT_05", "Aplicar a toda la habitación");
    Piece applyAll = Switch(all, text).FillWidth();
    Piece(applyAll.Get<engine::Label>().Owner()).FillWidth();
    applyAll.Get<engine::Toggle>().onChange.Add(this, [this](bool isOn) { controller.applyAll = isOn; });

    Piece list = Column(place, "List").Fill();
    Piece row = Row(list, "Row").Gap(GAP).Padding({margin, 0});
    row.Hidden();  // its copies come to life, not the template
    for (size_t i = 0; i < TILES_A_ROW; ++i) Material_UIElement::Build(row);
    rows = Rows(list, row, ROW_HEIGHT);
    rows->SetSpacing(GAP).onFill.Add(this, &ComponentMaterialList::FillRow);
    nothingFound = Text(list, LocalizationHelper::TextOr("MAT_06", "No hay materiales que mostrar."))
                       .OutsideGroup()
                       .Pin(engine::Align::Top, {0, -24});
    SceneEvents::OnSetMaterial.Add(this, [this](const auto& material) { controller.SetMaterial(material); });
    // The mark is read from the surface after an edit, not taken from the click, so it shows what
    // is really applied.
    JobManager::Instance()->onEdited.Add(this, &ComponentMaterialList::MarkCurrent);
    // Fills the list for the first time. It has to come last, as Search() uses both rows and
    // nothingFound.
    Search("");
}

void ComponentMaterialList::Search(const std::string& text) {
    DataProvider& catalogue = DataProvider::Instance();
    // The current list is read straight after this call, so the filter must have finished when it
    // returns.
    controller.GetTarget().IsFloor() ? catalogue.FilterFloorBySearch(text, ObjectType::FLOOR)
                                     : catalogue.FilterWallBySearch(text, ObjectType::WALL);
    nothingFound->SetActive(Materials().empty());
    // Rounded up, so that an odd last material gets its row: 5 give (5 + 1) / 2 = 3 rows, and none
    // give 0.
    rows->Show(static_cast<int>((Materials().size() + TILES_A_ROW - 1) / TILES_A_ROW));
}

const MaterialJsonList& ComponentMaterialList::Materials() const {
    // The reference is into the catalogue's current list, so it is fetched anew each time and not
    // kept across a search.
    const DataProvider& catalogue = DataProvider::Instance();
    return (controller.GetTarget().IsFloor() ? catalogue.currentFloorData : catalogue.currentWallData)
        ->materialsInfo;
}

void ComponentMaterialList::FillRow(int row, engine::SceneObject& object) {
    const std::string current = controller.GetCurrentMaterialId();
    size_t index = static_cast<size_t>(row) * TILES_A_ROW;
    // Hidden tiles are included, as a row that once ended the list may have hidden one. With 5
    // materials, row 2 starts at index 4 and fills only its first tile.
    for (auto* tile : object.GetAllBelow<Material_UIElement>(engine::Inactive::Include)) {
        const bool isThere = index < Materials().size();
        tile->Owner().SetActive(isThere);
        if (!isThere) continue;
        // The index moves on only for a material that exists; past the end it stays put, and the
        // remaining tiles are hidden too.
        tile->SetMaterial(Materials()[index++]);
        tile->SetSelected(tile->Id() == current);
    }
}

void ComponentMaterialList::MarkCurrent() {
    const std::string current = controller.GetCurrentMaterialId();
    // Only the marks change here, so the rows and the scroll position stay as they are.
    for (auto* tile : Owner().GetAllBelow<Material_UIElement>()) tile->SetSelected(tile->Id() == current);
}

}  // namespace app
