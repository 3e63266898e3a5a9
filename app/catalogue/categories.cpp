/*
 * Picks the menu that belongs to a panel and finds out whether a menu entry leads to anything.
 * HasContents and FindContents call each other down the tree: an entry with a subcategory starts a
 * routine that asks its items in turn, while an asset list is put to DataProvider as words.
 * Answers travel back up through promises.
 */
#include "app/catalogue/categories.h"

#include "app/catalogue/data_provider.h"
#include "app/core/settings/built_in.h"
#include "app/core/settings/configuration_installer.h"
#include "embedded/BASEBOARD_MATERIALS.h"
#include "embedded/ELEMENTS.h"
#include "embedded/FLOOR_MATERIALS.h"
#include "embedded/WALL_MATERIALS.h"

namespace app {

std::shared_ptr<CategoryData> CategoriesOf(PanelType panel) {
    const auto read = [](std::string_view text) {
        return std::make_shared<CategoryData>(ReadBuiltIn<CategoryData>(text));
    };
    // The first call reads all four built-in menus, whichever panel it is for. Later calls hand
    // out the same objects, so a change made through one pointer shows for everybody.
    static const auto elements = read(embedded::ELEMENTS), floors = read(embedded::FLOOR_MATERIALS),
                      walls = read(embedded::WALL_MATERIALS),
                      baseboards = read(embedded::BASEBOARD_MATERIALS);
    if (panel == PanelType::CONSTRUCTIVE_ELEMENTS) return elements;
    if (panel == PanelType::MATERIAL_FLOOR) return floors;
    if (panel == PanelType::BASEBOARD_WALL) return baseboards;
    if (panel == PanelType::WALL || panel == PanelType::MATERIAL_WALL) return walls;
    const auto& configuration = ConfigurationInstaller::Instance();
    const auto ofEdition = configuration.InstallSettings<CategoryData>();
    return ofEdition ? ofEdition : configuration.GetDefaultSystemData()->categoryData;
}

std::vector<std::string> WordsOf(const std::string& listed) {
    std::vector<std::string> words;
    // "a,b" gives "a" and "b". The bound is inclusive, so "a," also gives an empty last word and
    // an empty text gives one empty word. Spaces are kept.
    for (size_t start = 0; start <= listed.size();) {
        const size_t end = std::min(listed.find(',', start), listed.size());
        words.push_back(listed.substr(start, end - start));
        start = end + 1;
    }
    return words;
}

std::vector<std::string> ListWordsOf(const CategoryItemData& item) {
    return WordsOf(item.actionType == CategoryAction::VEXA_ASSET_LIST ? item.filter : item.action);
}

// Takes the pointer by value, so that the routine itself keeps the items alive while it waits.
static engine::Routine FindContents(std::shared_ptr<CategoryData> category, ObjectType type,
                                    engine::Promise<bool> hasAny) {
    for (const CategoryItemData& item : category->items) {
        const engine::Promise<bool> answer = co_await HasContents(item, type);
        // An answer that didn't resolve counts as nothing found, and the search goes on with the
        // next item.
        if (answer.State() != engine::PromiseState::Resolved || !answer.Get()) continue;
        hasAny.Resolve(true);
        co_return;
    }
    hasAny.Resolve(false);
}

engine::Promise<bool> HasContents(const CategoryItemData& item, ObjectType type) {
    if (item.actionType == CategoryAction::ASSET_LIST)
        return DataProvider::Instance().IsThereAnyElements(WordsOf(item.action), type);
    const bool isCategory = item.actionType == CategoryAction::SUBCATEGORY;
    // Entries that open neither an asset list nor a category count as having contents; a category
    // without a subcategory has none.
    if (!isCategory || !item.subCategory) return engine::Promise<bool>::Resolved(!isCategory);
    engine::Promise<bool> hasAny;
    engine::Routines::Start(FindContents(item.subCategory, type, hasAny));
    return hasAny;
}

}  // namespace app
