/*
 * Finds the place of a product or a box in the catalogue's menu and opens the side panel there.
 * FindList searches the menu depth first and records the way down; ShowList turns that way into a
 * panel status, which has to be set before the panel opens. When no list fits, the answer is false
 * and no panel is touched, though a product may already have cleared the brand filter by then.
 */
#include "app/browser/catalogue_jump.h"

#include "app/browser/component_asset_list.h"
#include "app/browser/component_category_browser.h"
#include "app/browser/panel_catalogue.h"
#include "app/catalogue/categories.h"
#include "app/catalogue/category_words.h"
#include "app/catalogue/data_provider.h"
#include "app/catalogue/records/object_vexa.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/panels/panel_status.h"

namespace app {
namespace {

// Both begin with the panel itself. A category adds a level and a crumb, the list found only a
// crumb: "Catálogo / Dormitorio / Camas" has three crumbs and two levels.
struct Way {
    std::vector<ComponentCategoryBrowser::Category> levels;
    std::vector<std::string> crumbs;
};

using Words = std::vector<engine::OptionalText>;

using Fits = std::function<bool(const std::vector<std::string>& listWords)>;

// Goes on from the way's last category to the first list that fits. The answer is its entry, or null.
const CategoryItemData* FindList(CategoryAction kind, const Fits& fits, Way& way) {
    // The loop is bound to this category's own items, so levels pushed further down don't disturb
    // it.
    for (const CategoryItemData& item : way.levels.back()->items) {
        const CategoryItemData* found = nullptr;
        way.crumbs.push_back(Localized(item.locationKey, item.label));
        if (item.actionType == CategoryAction::SUBCATEGORY && item.subCategory) {
            way.levels.push_back(item.subCategory);
            found = FindList(kind, fits, way);
            if (!found) way.levels.pop_back();
        } else if (item.actionType == kind) {
            if (fits(LowerCase(ListWordsOf(item)))) found = &item;
        }
        // On success the way stays as it is. Otherwise each step takes back what it added, so a
        // failed search leaves the way as it began.
        if (found) return found;
        way.crumbs.pop_back();
    }
    return nullptr;
}

bool ShowList(PanelType panel, ObjectType type, const Words& words, const std::string& id) {
    const bool isBox = type == ObjectType::VEXA_OBJECT;
    Way way{{CategoriesOf(panel)}, {PanelCatalogue::TitleOf(panel)}};
    const CategoryAction kind = isBox ? CategoryAction::VEXA_ASSET_LIST : CategoryAction::ASSET_LIST;
    const auto fits = [&](const auto& listWords) { return HasAllWords(words, listWords); };
    // A product's last word says best what it is.
    const auto fitsBest = [&](const auto& listWords) {
        return fits(listWords) && listWords.back() == LowerCase(words.back());
    };
    // A cot with the words "camas" and "camas infantiles" would also fit a list of all beds. The
    // first search passes that by, as its last word differs, and the second accepts it if nothing
    // better exists. It can start from the same way, which the first has left unchanged.
    const CategoryItemData* list = FindList(kind, fitsBest, way);
    if (!list) list = FindList(kind, fits, way);
    if (!list) return false;
    // As if one had been there before.
    auto status = std::make_shared<PanelStatus>();
    status->type = panel;
    // The list is asked for with its own words and not the product's, so it shows everything it
    // offers, with this id to be marked.
    status->componentStatus = {
        {ComponentType::BROWSER, way.levels},
        {ComponentType::BREADCRUB, way.crumbs},
        {ComponentType::ASSET_LIST, ComponentAssetList::Question{type, ListWordsOf(*list), {}, {}, id}}};
    UIEvents::Trigger_SetPanelStatus(status);
    UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, panel, {});
    return true;
}

// Lists offer a model by this one alone.
std::string MainVersionOf(const ObjectJson& product) {
    // A main version stands for itself, another one is replaced by the first main version among
    // its variants. If none is marked as main, the product's own id is used.
    if (!product.low.mainVariant) {
        for (const auto& version : product.GetAssetVariants()) {
            if (version->low.mainVariant) return version->_id;
        }
    }
    return product._id;
}

}  // namespace

bool ShowInCatalogue(const ObjectJson& product) {
    auto& brands = DataProvider::Instance().settedBrandsFilters;
    // Brands are compared in lower case, so "LINDE" is found as "linde". A filter without this
    // brand is dropped as a whole, not widened.
    if (!brands.contains(LowerCase(product.brand))) brands.clear();  // else it wouldn't be there
    const std::string id = MainVersionOf(product);
    const bool isElement = product.IsConstructive();
    return isElement ? ShowList(PanelType::CONSTRUCTIVE_ELEMENTS, ObjectType::CONSTRUCTIVE_ELEMENT,
                                product.filters.subType, id)
                     : ShowList(PanelType::ASSETS, ObjectType::FURNITURE, product.filters.subType, id);
}

bool ShowInCatalogue(const ObjectVexa& box) {
    return ShowList(PanelType::CONSTRUCTIVE_ELEMENTS, ObjectType::VEXA_OBJECT, box.filter.subType, box._id);
}

}  // namespace app
