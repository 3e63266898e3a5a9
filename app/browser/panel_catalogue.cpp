/*
 * Fills the browsing panel for one of two catalogues, picked by panelType: ASSETS gives furniture,
 * and other types give constructive elements. The header and the filter are added before the parts
 * that sit inside them: the search box goes into the header on a low phone, and the bread crumbs
 * into the filter.
 */
#include "app/browser/panel_catalogue.h"

#include "app/browser/component_asset_list.h"
#include "app/browser/component_bread_crumbs.h"
#include "app/browser/component_category_browser.h"
#include "app/browser/component_filter.h"
#include "app/browser/component_search.h"
#include "app/catalogue/categories.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/panels/component_header.h"

namespace app {

std::string PanelCatalogue::TitleOf(PanelType type) {
    return type == PanelType::ASSETS ? Localized("BAR_12", "Catálogo") : Localized("BAR_11", "Elementos");
}

void PanelCatalogue::Populate(const Options&) {
    const bool isFurniture = panelType == PanelType::ASSETS;
    const std::string title = TitleOf(panelType);
    auto& header = Add<ComponentHeader>(title);
    const std::string wanted =
        isFurniture ? Localized("AST_06", "Buscar muebles") : Localized("AST_07", "Buscar elementos");
    IsLowPhone() ? AddTo<ComponentSearch>(header.PlaceOfTitle(), wanted) : Add<ComponentSearch>(wanted);
    auto& filter = Add<ComponentFilter>(isFurniture);
    AddTo<ComponentBreadCrumbs>(filter.PlaceOfCrumbs(), title);
    const ObjectType type = isFurniture ? ObjectType::FURNITURE : ObjectType::CONSTRUCTIVE_ELEMENT;
    // The category browser and the asset list get the same ObjectType, so that both stay within
    // one catalogue.
    Add<ComponentCategoryBrowser>(CategoriesOf(panelType), type);
    Add<ComponentAssetList>(type);
}

}  // namespace app
