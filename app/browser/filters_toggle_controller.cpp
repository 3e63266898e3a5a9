#include "app/browser/filters_toggle_controller.h"

#include "app/catalogue/data_provider.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/texts/lower_case.h"
#include "app/ui/events/browser_events.h"

namespace app {

using namespace engine::build;
using engine::Theme;

static constexpr float ROW_HEIGHT = 44, GAP = 8;
static constexpr int COLUMNS = 2, ROWS_IN_SIGHT = 4;

void FiltersToggleController::Build(engine::SceneObject& place) {
    const auto& brands = DataProvider::Instance().currentBrands.brands;
    if (brands.empty()) return Owner().SetActive(false);

    Piece list = Column(place, "Brands").FillWidth().Gap(GAP);
    const int rows = (static_cast<int>(brands.size()) + COLUMNS - 1) / COLUMNS;
    Piece window = Scroll(list).FillWidth().Height(
        static_cast<float>(std::min(rows, ROWS_IN_SIGHT)) * (ROW_HEIGHT + GAP) - GAP);
    AddBrands(Grid(Inside(window), COLUMNS).Gap(GAP));
    Piece all = Row(list).FillWidth().Gap(GAP);
    TextButton(all, Localized("AST_09", "Todas"), Theme::Current().Quiet())
        .FillWidth()
        .Get<engine::Button>()
        .onClick.Add(this, [this] { SetAll(true); });
    TextButton(all, Localized("AST_10", "Ninguna"), Theme::Current().Quiet())
        .FillWidth()
        .Get<engine::Button>()
        .onClick.Add(this, [this] { SetAll(false); });
    brandList = list;
    ShowList(false);

    Get<engine::Button>()->onClick.Add(
        this, [this] { brandList->IsActive() ? OnCloseFiltersPanel() : ShowList(true); });
    UIEvents::OnAddToBreadCrumb.Add(this, [this](const auto&, const auto&) { ShowList(false); });
    UIEvents::OnSearchAssets.Add(this, [this](const auto&) { ShowList(false); });
    UIEvents::OnSetBrowserLevel.Add(this, [this](int) { ShowList(false); });
}

void FiltersToggleController::AddBrands(engine::SceneObject& list) {
    const DataProvider& catalogue = DataProvider::Instance();
    for (const BrandData& brand : catalogue.currentBrands.brands) {
        Piece piece = EmptyToggle(list, Theme::Current().Option(), brand.brandName);
        piece.Height(ROW_HEIGHT).InRow().Padding({10, 0}).Gap(8).Align(engine::Align::Left);
        if (auto icon = catalogue.GetBrandIcon(brand.brandID)) PictureOf(piece, icon, 20, 20);
        Text(piece, brand.brandName, {13, 17, 600})
            .FillWidth()
            .Get<engine::Label>()
            .SetOverflow(engine::Overflow::Ellipsis);
        auto& toggle = piece.Get<engine::Toggle>();
        const std::string id = LowerCase(brand.brandID);
        toggle.SetOn(catalogue.settedBrandsFilters.contains(id));
        toggle.onChange.Add(
            this, [this](bool) { DataProvider::Instance().settedBrandsFilters = GetSelectedFilterBrands(); });
        brandToggles.emplace_back(toggle, id);
    }
}

std::set<std::string> FiltersToggleController::GetSelectedFilterBrands() const {
    std::set<std::string> chosen;
    for (const auto& [toggle, id] : brandToggles) {
        if (toggle->IsOn()) chosen.insert(id);
    }
    return chosen;
}

void FiltersToggleController::SetAll(bool isOn) {
    for (const auto& [toggle, id] : brandToggles) toggle->SetOn(isOn);
}

void FiltersToggleController::ShowList(bool isShown) {
    inSight = DataProvider::Instance().settedBrandsFilters;
    brandList->SetActive(isShown);
    const bool isFiltered = !inSight.empty() && inSight.size() < brandToggles.size();
    Get<engine::Button>()->SetChosen(isShown || isFiltered);
}

void FiltersToggleController::OnCloseFiltersPanel() {
    const bool isChanged = inSight != DataProvider::Instance().settedBrandsFilters;
    ShowList(false);
    if (isChanged) UIEvents::Trigger_ApplyCatalogBrandFilters();
}

}  // namespace app
