#include "app/browser/catalogue_jump.h"

#include "app/browser/categories.h"
#include "app/browser/component_asset_list.h"
#include "app/browser/component_category_browser.h"
#include "app/browser/panel_catalogue.h"
#include "app/catalogue/category_words.h"
#include "app/catalogue/records/object_json.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/panels/panel_events.h"
#include "app/ui/panels/panel_status.h"

namespace app {
namespace {

struct Way {
    std::vector<ComponentCategoryBrowser::Category> levels;
    std::vector<std::string> crumbs;
};

// Goes on from the way's last category; the answer is the list's entry, or null.
const CategoryItemData* FindList(const ObjectJson& product, Way& way) {
    for (const CategoryItemData& item : way.levels.back()->items) {
        const CategoryItemData* found = nullptr;
        way.crumbs.push_back(LocalizationHelper::TextOr(item.locationKey, item.label));
        if (item.subCategory) {
            way.levels.push_back(item.subCategory);
            found = FindList(product, way);
            if (!found) way.levels.pop_back();
        } else if (item.actionType == CategoryAction::ASSET_LIST) {
            if (HasAllWords(product.filters.subType, LowerCase(WordsOf(item.action)))) found = &item;
        }
        if (found) return found;
        way.crumbs.pop_back();
    }
    return nullptr;
}

}  // namespace

bool ShowInCatalogue(const ObjectJson& product) {
    const bool isFurniture = product.type != "constructiveObject";
    const ObjectType type = isFurniture ? ObjectType::FURNITURE : ObjectType::CONSTRUCTIVE_ELEMENT;
    const PanelType panel = isFurniture ? PanelType::ASSETS : PanelType::CONSTRUCTIVE_ELEMENTS;
    Way way{{CategoriesOf(type)}, {PanelCatalogue::TitleOf(panel)}};
    const CategoryItemData* list = FindList(product, way);
    if (!list) return false;
    // As if one had been there before.
    auto status = std::make_shared<PanelStatus>();
    status->type = panel;
    status->componentStatus = {
        {ComponentType::BROWSER, way.levels},
        {ComponentType::BREADCRUB, way.crumbs},
        {ComponentType::ASSET_LIST, ComponentAssetList::Question{type, WordsOf(list->action), {}}}};
    UIEvents::Trigger_SetPanelStatus(status);
    UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, panel, {});
    return true;
}

}  // namespace app
