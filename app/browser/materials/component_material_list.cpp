/*
 * Lists what the catalogue finds for a category or a search, for floors or for walls. An event
 * stores the query as filter; Fill runs it, which changes the catalogue's current list, and then
 * tells the rows how many materials there are. The rows call FillRow as they need content, and it
 * reads that same list. The list is hidden until the first query and again when the browser's
 * level is set.
 */
#include "app/browser/materials/component_material_list.h"

#include "app/browser/materials/material_tile.h"
#include "app/catalogue/data_provider.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/events/browser_events.h"
#include "app/ui/events/network_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/panels/panel.h"

namespace app {

using namespace engine::build;

static constexpr float ROW_HEIGHT = 132, GAP = 12;
static constexpr int TILES_A_ROW = 2;

void ComponentMaterialList::Build(const ObjectType& floorOrWall) {
    type = floorOrWall;
    Piece place = Piece(Owner()).Fill();
    place.Hidden();
    Piece row = Row(place, "Row").Gap(GAP).Padding({Panel::MARGIN.GetSettingByCurrentPlatform(), 0});
    // One row with its tiles serves as the pattern for the rows, and FillRow counts on finding
    // TILES_A_ROW tiles in each.
    for (int i = 0; i < TILES_A_ROW; ++i) Material_UIElement::Build(Column(row, "Place").Fill());
    rows = Rows(place, row, ROW_HEIGHT);
    rows->SetColumns(TILES_A_ROW).SetSpacing(GAP).onFill.Add(this, &ComponentMaterialList::FillRow);
    nothingFound = Text(place, Localized("MAT_06", "No hay materiales que mostrar."))
                       .OutsideGroup()
                       .Pin(engine::Align::Top, {0, -24});

    UIEvents::OnShowAssetList.Add(this, [this](const auto& words, ObjectType) {
        // The words are copied into the filter because it runs again later, when the event's
        // argument may be gone.
        Show([this, words] {
            DataProvider& catalogue = DataProvider::Instance();
            type == ObjectType::FLOOR ? catalogue.FilterFloor(words, type)
                                      : catalogue.FilterWall(words, type);
        });
    });
    UIEvents::OnSearchAssets.Add(this, [this](const auto& text) {
        Show([this, text] {
            DataProvider& catalogue = DataProvider::Instance();
            type == ObjectType::FLOOR ? catalogue.FilterFloorBySearch(text, type)
                                      : catalogue.FilterWallBySearch(text, type);
        });
    });
    NetworkEvents::OnRecordsRenewed.Add(this, [this](ObjectType kind) {
        // Only a list on show is filled again. Before the first Show there is no filter, and
        // calling an empty std::function would throw.
        if (kind == type && Owner().IsActive()) Fill(false);
    });
    UIEvents::OnSetBrowserLevel.Add(this, [this](int) { Owner().SetActive(false); });
}

const MaterialJsonList& ComponentMaterialList::Materials() const {
    const DataProvider& catalogue = DataProvider::Instance();
    // Floors and walls have separate current lists in the catalogue, so the type here must match
    // the one the filter used.
    return (type == ObjectType::FLOOR ? catalogue.currentFloorData : catalogue.currentWallData)
        ->materialsInfo;
}

void ComponentMaterialList::Show(std::function<void()> newFilter) {
    filter = std::move(newFilter);
    Owner().SetActive(true);
    UIEvents::Trigger_HideComponent(ComponentType::BROWSER);
    Fill(true);
}

void ComponentMaterialList::Fill(bool fromTop) {
    // Has to come first: the lines below read the list that the filter leaves in the catalogue.
    filter();
    nothingFound->SetActive(Materials().empty());
    rows->Show(static_cast<int>(Materials().size()), fromTop);
}

void ComponentMaterialList::FillRow(int row, engine::SceneObject& object) {
    // With five materials, row 2 starts at index 4: its first tile gets the last material and its
    // second is hidden, as 5 is past the end.
    size_t index = static_cast<size_t>(row) * TILES_A_ROW;
    // Inactive tiles are included because a row that was the last, half empty one may be reused
    // for a full one.
    for (auto* tile : object.GetAllBelow<Material_UIElement>(engine::Inactive::Include)) {
        const bool isThere = index < Materials().size();
        tile->Owner().SetActive(isThere);
        if (isThere) tile->SetMaterial(Materials()[index++]);
    }
}

}  // namespace app
