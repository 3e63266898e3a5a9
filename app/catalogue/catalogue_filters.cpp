// The filters and searches of the catalogue store.
#include <algorithm>
#include <unordered_map>
#include <unordered_set>
#include <utility>

#include "app/catalogue/catalogue_stock.h"
#include "app/catalogue/categories.h"
#include "app/catalogue/category_words.h"
#include "app/catalogue/data_provider.h"
#include "app/catalogue/search_text.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/events/network_events.h"
#include "engine/io/record_description.h"

namespace app {
namespace {

// Erases from the given list itself, so pass a list of your own and never one that holds the whole
// catalogue. The records are shared and stay as they are.
void KeepMainVariants(ObjectJsonList& objects) {
    std::erase_if(objects, [](const std::shared_ptr<ObjectJson>& one) { return !one->low.mainVariant; });
}

// What fits best comes first.
template <class List, class Record, class FitOf>
std::shared_ptr<List> Search(const std::shared_ptr<List>& all,
                             std::vector<std::shared_ptr<Record>> List::*records, FitOf fitOf) {
    // A fit of 0 means that the record doesn't match and is left out; a higher number is a better
    // match.
    std::vector<std::pair<int, std::shared_ptr<Record>>> fitting;
    for (const auto& one : (*all).*records) {
        if (const int fit = fitOf(*one)) fitting.emplace_back(fit, one);
    }
    // Stable, so that records which fit equally well keep the order of the catalogue.
    std::stable_sort(fitting.begin(), fitting.end(),
                     [](const auto& one, const auto& other) { return one.first > other.first; });
    // A new list that shares its records with the old one. The full list is left untouched for the
    // next search.
    auto found = std::make_shared<List>();
    for (auto& [fit, one] : fitting) ((*found).*records).push_back(std::move(one));
    return found;
}

// A list of the menu, and what it is called with all the categories around it.
struct NamedList {
    // In lower case. A product belongs to the list when its subType has all of them.
    std::vector<std::string> words;
    std::string name;
};

// Walks down the menu and gathers the names on the way, so that a list can be found by the heading
// above it. A product named "Faro" with the word "lamparas de pie" is found by "iluminación" in
// this way.
void AddListsNamed(const SearchText& wanted, const CategoryData& menu, const std::string& around,
                   std::vector<NamedList>& lists) {
    for (const CategoryItemData& item : menu.items) {
        const std::string name = around + " " + Localized(item.locationKey, item.label);
        if (item.subCategory) AddListsNamed(wanted, *item.subCategory, name, lists);
        // Only ends of the menu that open a list of products count; an item with a subCategory
        // merely lends its name to those below.
        const bool isList = !item.subCategory && item.actionType == CategoryAction::ASSET_LIST;
        // Lists without any wanted word are dropped here, once, since the rest are compared with
        // every product.
        if (isList && wanted.HasAnyIn(name)) lists.push_back({LowerCase(ListWordsOf(item)), name});
    }
}

// Ranks products by their name in the current language, and by their words, id, brand provider and
// the menu lists they belong to. Returns a list of its own, which callers may cut down.
ObjectJsonList SearchProducts(const std::shared_ptr<ObjectsFromJSon>& all, PanelType panel,
                              const std::string& text) {
    const SearchText wanted(text);
    std::vector<NamedList> lists;
    AddListsNamed(wanted, *CategoriesOf(panel), "", lists);
    const auto fitOf = [&](const ObjectJson& one) {
        // These are views into the record and into lists, so neither may change until Fit has
        // returned.
        std::vector<std::string_view> others(one.filters.subType.begin(), one.filters.subType.end());
        others.insert(others.end(), {one.name, one._id, one.filters.brandProvider_id});
        for (const NamedList& list : lists) {
            if (HasAllWords(one.filters.subType, list.words)) others.push_back(list.name);
        }
        // The displayed name is passed apart from the rest because it weighs more: "mesa" puts
        // "Mesa con silla" before a product that only has "mesas de comedor" among its words.
        return wanted.Fit(one.GetNameLanguage(), others);
    };
    return Search(all, &ObjectsFromJSon::objects, fitOf)->objects;
}

// The second word is the family, and the first isn't compared. With fewer than two words the
// result is the full list itself, not a copy, so it must not be edited in place.
std::shared_ptr<MaterialsFromJSon> OfFamily(const std::shared_ptr<MaterialsFromJSon>& all,
                                            const DataProvider::Words& filterSubType) {
    if (filterSubType.size() < 2) return all;
    const std::string family = LowerCase(filterSubType[1]);
    return SelectRecords(all, &MaterialsFromJSon::materialsInfo, [&](const MaterialJson& material) {
        const auto& words = material.filters.subType;
        // The size is checked first, since a material may have a single word; such a one belongs
        // to no family.
        return words.size() >= 2 && LowerCase(words[1]) == family;
    });
}

// Ranks like the product search, but without names from the menu.
std::shared_ptr<MaterialsFromJSon> WithText(const std::shared_ptr<MaterialsFromJSon>& all,
                                            const std::string& text) {
    return Search(all, &MaterialsFromJSon::materialsInfo,
                  [wanted = SearchText(text)](const MaterialJson& one) {
                      const auto& words = one.filters.subType;
                      std::vector<std::string_view> others(words.begin(), words.end());
                      others.insert(others.end(), {one.name, one._id});
                      return wanted.Fit(one.GetMaterialNameLanguage(), others);
                  });
}

}  // namespace

// What the answers to one filter or search have in common. Each callback given to the retailer
// shares it, so it lives on while answers may still come, even when another list is shown by then.
struct DataProvider::FurnitureQuery {
    // Also tells whether the query is still the current one, by being the same list as
    // currentObjectData.
    std::shared_ptr<ObjectsFromJSon> shown;
    ObjectType type;
    bool isSearch, wantsProps;
    // Its size is the number of different products to wait for, as a repeated one gets only one
    // place.
    std::unordered_map<const ObjectJson*, size_t> places;  // among all that are asked for
    ObjectJsonList answered;                               // in the order of arrival
    // Products that have answered, so that a second answer changes nothing.
    std::unordered_set<const ObjectJson*> known;
    bool isAsking = true, hasNews = false;  // what is answered at once is shown at once

    void ShowNews() {
        hasNews = true;
        // While products are still being asked about, the news is only noted. The flag is cleared
        // before the event goes out, so each piece of news is announced once.
        if (!isAsking && std::exchange(hasNews, false)) NetworkEvents::Trigger_ObjectLoaded(type);
    }
};

// The condition keeps its own copy of the words but points to this provider, so it must not
// outlive it.
DataProvider::Condition DataProvider::FurnitureOf(const Words& filterSubType, bool mixedSearch) const {
    Words wanted = filterSubType;
    // In a mixed search one shared word is enough, and "objeto" is too common to tell products
    // apart. When it was the only word nothing is left to match, and nothing is found.
    if (mixedSearch) std::erase(wanted, "objeto");
    const bool wantsProps = std::count(filterSubType.begin(), filterSubType.end(), PROPS) > 0;
    return [this, wanted = LowerCase(wanted), mixedSearch, wantsProps](const ObjectJson& one) {
        const auto& words = one.filters.subType;
        // With no words at all, HasAllWords holds for each product, so an empty filter shows
        // everything but props.
        const bool fits = mixedSearch ? HasAnyWord(words, wanted) : HasAllWords(words, wanted);
        return fits && (wantsProps || !AnyContainsText(words, PROPS)) && IsOfChosenBrand(one);
    };
}

// Removes variants before the retailer is asked, so no question is spent on products that won't be
// shown.
void DataProvider::FilterObjects(const Words& filterSubType, ObjectType type, bool mixedSearch,
                                 bool removeVariants) {
    auto found =
        SelectRecords(allObjectsData, &ObjectsFromJSon::objects, FurnitureOf(filterSubType, mixedSearch));
    if (removeVariants) KeepMainVariants(found->objects);
    const bool wantsProps = std::count(filterSubType.begin(), filterSubType.end(), PROPS) > 0;
    ShowFurniture(found->objects, type, false, wantsProps);
}

void DataProvider::FilterObjectsBySearch(const std::string& filterSubType, ObjectType type,
                                         bool removeVariants) {
    ObjectJsonList found = SearchProducts(allObjectsData, PanelType::ASSETS, filterSubType);
    // The brand is checked here because SearchProducts also serves constructive elements, which
    // aren't filtered by brand. Props aren't left out of a search.
    std::erase_if(found, [this](const auto& one) { return !IsOfChosenBrand(*one); });
    // Comes after the brand filter, so the count is of what is really left. A single find stays
    // even when it isn't the main variant, or searching for exactly that product would show
    // nothing.
    if (removeVariants && found.size() > 1) KeepMainVariants(found);
    ShowFurniture(found, type, true, false);
}

// Puts an empty list in place and lets the retailer's answers fill it. Without a retailer, or with
// nothing found, the list is complete and announced at once.
void DataProvider::ShowFurniture(const ObjectJsonList& found, ObjectType type, bool isSearch,
                                 bool wantsProps) {
    const auto shown = std::make_shared<ObjectsFromJSon>();
    // From here on, answers to earlier queries are too late, as they belong to another list.
    currentObjectData = shown;
    CatalogueStock* retailer = CatalogueStock::Current();
    if (found.empty() || !retailer) {
        shown->objects = found;
        return NetworkEvents::Trigger_ObjectLoaded(type);
    }
    const auto query =
        std::make_shared<FurnitureQuery>(FurnitureQuery{shown, type, isSearch, wantsProps, {}, {}, {}});
    // All places must be known before the first question, since a retailer may answer within the
    // call, and TakeStockAnswer compares places and their number.
    for (size_t i = 0; i < found.size(); ++i) query->places.emplace(found[i].get(), i);
    for (const auto& one : found) {
        retailer->ValidateObjectStatus(one, [this, query](const std::shared_ptr<ObjectJson>& answered) {
            TakeStockAnswer(*query, answered);
        });
    }
    // Only now may events go out. Answers given during the loop are announced together by the next
    // line, and no listener can start another query halfway through.
    query->isAsking = false;
    if (query->hasNews) query->ShowNews();
}

// The list grows as the retailer answers. A filter only shows it again when something available has come,
// which then brings along the unavailable ones before it; a search shows every answer, the best first.
void DataProvider::TakeStockAnswer(FurnitureQuery& query, const std::shared_ptr<ObjectJson>& one) {
    // Holds after a newer query, and also when the browser has put another list in place, such as
    // the full one.
    const bool isTooLate = query.shown != currentObjectData;
    if (isTooLate || !query.known.insert(one.get()).second) return;
    query.answered.push_back(one);

    ObjectJsonList& shown = query.shown->objects;
    if (query.isSearch) {
        // The retailer has to answer with the very object it was asked about: at() throws for one
        // without a place.
        const auto isBefore = [&query](const auto& a, const auto& b) {
            return query.places.at(a.get()) < query.places.at(b.get());
        };
        // Goes in by its place in the ranking, not by arrival. With f at 0 and a at 1, an answer
        // for a and then one for f give "f a".
        shown.insert(std::upper_bound(shown.begin(), shown.end(), one, isBefore), one);
        return query.ShowNews();
    }
    if (one->isAvailable) {
        // What is shown is always the beginning of what has answered, so its size marks the first
        // one held back. If sofa1 is available, sofa2 isn't and lamp is, the list is sofa1 at
        // first, and then lamp brings sofa2 along.
        const auto next = query.answered.begin() + static_cast<std::ptrdiff_t>(shown.size());
        shown.insert(shown.end(), next, query.answered.end());
        query.ShowNews();
    }
    // Beyond this point every product has answered.
    if (query.answered.size() < query.places.size()) return;
    // If nothing was available, the empty list still has to be announced, or the browser would
    // never hear of the outcome. A filter for props announces the end in any case.
    if (shown.empty() || query.wantsProps) query.ShowNews();
}

// The retailer isn't asked about these, so the list is complete before the event.
void DataProvider::FilterConstructiveElements(const Words& filterSubType, ObjectType type,
                                              bool removeVariants) {
    const Words wanted = LowerCase(filterSubType);
    currentConstructiveElementsData =
        SelectRecords(allConstructiveElementsData, &ObjectsFromJSon::objects, [&](const ObjectJson& one) {
            return HasAllWords(one.filters.subType, wanted) && (one.low.mainVariant || !removeVariants);
        });
    NetworkEvents::Trigger_ObjectLoaded(type);
}

void DataProvider::FilterConstructiveElementsBySearch(const std::string& filterSubType, ObjectType type,
                                                      bool removeVariants) {
    auto found = std::make_shared<ObjectsFromJSon>();
    found->objects =
        SearchProducts(allConstructiveElementsData, PanelType::CONSTRUCTIVE_ELEMENTS, filterSubType);
    // Unlike in the furniture search, a single find gets no exception here.
    if (removeVariants) KeepMainVariants(found->objects);
    currentConstructiveElementsData = found;
    NetworkEvents::Trigger_ObjectLoaded(type);
}

// A filter with only the first word puts the full list itself in place, so nothing may be added to
// or erased from currentFloorData.
void DataProvider::FilterFloor(const Words& filterSubType, ObjectType type) {
    currentFloorData = OfFamily(allFloorData, filterSubType);
    NetworkEvents::Trigger_ObjectLoaded(type);
}

void DataProvider::FilterWall(const Words& filterSubType, ObjectType type) {
    currentWallData = OfFamily(allWallData, filterSubType);
    NetworkEvents::Trigger_ObjectLoaded(type);
}

void DataProvider::FilterWallBaseboard(const Words& filterSubType, ObjectType type) {
    currentWallBaseboardData = OfFamily(allWallBaseboardData, filterSubType);
    NetworkEvents::Trigger_ObjectLoaded(type);
}

// Listeners read the current list when the event comes, so it is replaced first.
void DataProvider::FilterFloorBySearch(const std::string& filterSubType, ObjectType type) {
    currentFloorData = WithText(allFloorData, filterSubType);
    NetworkEvents::Trigger_ObjectLoaded(type);
}

void DataProvider::FilterWallBySearch(const std::string& filterSubType, ObjectType type) {
    currentWallData = WithText(allWallData, filterSubType);
    NetworkEvents::Trigger_ObjectLoaded(type);
}

void DataProvider::FilterWallBaseboardBySearch(const std::string& filterSubType, ObjectType type) {
    currentWallBaseboardData = WithText(allWallBaseboardData, filterSubType);
    NetworkEvents::Trigger_ObjectLoaded(type);
}

// Sends no event, so the caller has to show the new list itself. The type isn't used.
void DataProvider::FilterVexaObjectsElements(const Words& filterSubType, ObjectType) {
    const Words wanted = LowerCase(filterSubType);
    currentVexaObjectsList =
        SelectRecords(allVexaObjectsList, &VexaAssetList::objectVexa,
                      [&](const ObjectVexa& one) { return HasAllWords(one.filter.subType, wanted); });
}

// No event here either. The best matches come first, as in the other searches, but names from the
// menu don't count.
void DataProvider::FilterVexaObjectsBySearch(const std::string& filterSubType, ObjectType) {
    currentVexaObjectsList =
        Search(allVexaObjectsList, &VexaAssetList::objectVexa,
               [wanted = SearchText(filterSubType)](const ObjectVexa& one) {
                   std::vector<std::string_view> others(one.filter.subType.begin(), one.filter.subType.end());
                   others.insert(others.end(), {one.name, one._id, one.filter.brandProvider_id});
                   return wanted.Fit(one.GetNameLanguage(), others);
               });
}

// No chosen brand means all of them. Once one is chosen, products without a brand disappear. The
// chosen names must be in lower case, as only the product's own is converted here.
bool DataProvider::IsOfChosenBrand(const ObjectJson& object) const {
    return settedBrandsFilters.empty() ||
           (!object.brand.empty() && settedBrandsFilters.contains(LowerCase(object.brand)));
}

}  // namespace app
