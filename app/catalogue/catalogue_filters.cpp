// The filters and searches of the catalogue store.
#include <algorithm>
#include <unordered_set>
#include <utility>

#include "app/catalogue/catalogue_stock.h"
#include "app/catalogue/category_words.h"
#include "app/catalogue/data_provider.h"
#include "app/net/network_events.h"

namespace app {
namespace {

void KeepMainVariants(ObjectJsonList& objects) {
    std::erase_if(objects, [](const std::shared_ptr<ObjectJson>& one) { return !one->low.mainVariant; });
}

bool Matches(const ObjectJson& object, const std::string& text) {
    return AnyContainsText(object.filters.subType, text) ||
           ContainsText(object.filters.brandProvider_id, text) || ContainsText(object.name, text) ||
           ContainsText(object._id, text) || ContainsText(object.GetNameLanguage(), text);
}

std::shared_ptr<MaterialsFromJSon> OfFamily(const std::shared_ptr<MaterialsFromJSon>& all,
                                            const DataProvider::Words& filterSubType) {
    if (filterSubType.size() < 2) return all;
    const std::string family = LowerCase(filterSubType[1]);
    return SelectRecords(all, &MaterialsFromJSon::materialsInfo, [&](const MaterialJson& material) {
        const auto& words = material.filters.subType;
        return words.size() >= 2 && LowerCase(words[1]) == family;
    });
}

std::shared_ptr<MaterialsFromJSon> WithText(const std::shared_ptr<MaterialsFromJSon>& all,
                                            const std::string& search) {
    const std::string text = LowerCase(search);
    return SelectRecords(all, &MaterialsFromJSon::materialsInfo, [&](const MaterialJson& material) {
        return AnyContainsText(material.filters.subType, text) || ContainsText(material.name, text) ||
               ContainsText(material._id, text);
    });
}

}  // namespace

struct DataProvider::FurnitureQuery {
    std::shared_ptr<ObjectsFromJSon> shown;
    ObjectType type;
    bool isSearch, wantsProps;
    size_t asked;
    ObjectJsonList answered;  // in the order of arrival
    std::unordered_set<const ObjectJson*> known;
    bool isAsking = true, hasNews = false;  // what is answered at once is shown at once

    void ShowNews() {
        hasNews = true;
        if (!isAsking && std::exchange(hasNews, false)) NetworkEvents::Trigger_ObjectLoaded(type);
    }
};

DataProvider::Condition DataProvider::FurnitureOf(const Words& filterSubType, bool mixedSearch) const {
    Words wanted = filterSubType;
    if (mixedSearch) std::erase(wanted, "objeto");
    const bool wantsProps = std::count(filterSubType.begin(), filterSubType.end(), PROPS) > 0;
    return [this, wanted = LowerCase(wanted), mixedSearch, wantsProps](const ObjectJson& one) {
        const auto& words = one.filters.subType;
        const bool fits = mixedSearch ? HasAnyWord(words, wanted) : HasAllWords(words, wanted);
        return fits && (wantsProps || !AnyContainsText(words, PROPS)) && IsOfChosenBrand(one);
    };
}

void DataProvider::FilterObjects(const Words& filterSubType, ObjectType type, bool mixedSearch,
                                 bool removeVariants) {
    auto found =
        SelectRecords(allObjectsData, &ObjectsFromJSon::objects, FurnitureOf(filterSubType, mixedSearch));
    if (removeVariants) KeepMainVariants(found->objects);
    const bool wantsProps = std::count(filterSubType.begin(), filterSubType.end(), PROPS) > 0;
    ShowFurniture(found->objects, type, false, wantsProps);
}

void DataProvider::FilterObjectsBySearch(Text filterSubType, ObjectType type, bool removeVariants) {
    const std::string text = LowerCase(filterSubType);
    auto found = SelectRecords(allObjectsData, &ObjectsFromJSon::objects, [&](const ObjectJson& one) {
        return IsOfChosenBrand(one) && Matches(one, text);
    });
    if (removeVariants && found->objects.size() > 1) KeepMainVariants(found->objects);
    ShowFurniture(found->objects, type, true, false);
}

void DataProvider::ShowFurniture(const ObjectJsonList& found, ObjectType type, bool isSearch,
                                 bool wantsProps) {
    const auto shown = std::make_shared<ObjectsFromJSon>();
    currentObjectData = shown;
    CatalogueStock* retailer = CatalogueStock::Current();
    if (found.empty() || !retailer) {
        shown->objects = found;
        return NetworkEvents::Trigger_ObjectLoaded(type);
    }
    const auto query = std::make_shared<FurnitureQuery>(
        FurnitureQuery{shown, type, isSearch, wantsProps, found.size(), {}, {}});
    for (const auto& one : found) {
        retailer->ValidateObjectStatus(one, [this, query](const std::shared_ptr<ObjectJson>& answered) {
            TakeStockAnswer(*query, answered);
        });
    }
    query->isAsking = false;
    if (query->hasNews) query->ShowNews();
}

// The list grows as the retailer answers. A filter only shows it again when something available has come,
// which then brings along the unavailable ones before it; a search shows every answer.
void DataProvider::TakeStockAnswer(FurnitureQuery& query, const std::shared_ptr<ObjectJson>& one) {
    const bool isTooLate = query.shown != currentObjectData;
    if (isTooLate || !query.known.insert(one.get()).second) return;
    query.answered.push_back(one);

    ObjectJsonList& shown = query.shown->objects;
    if (query.isSearch || one->isAvailable) {
        const auto next = query.answered.begin() + static_cast<std::ptrdiff_t>(shown.size());
        shown.insert(shown.end(), next, query.answered.end());
        query.ShowNews();
    }
    if (query.isSearch || query.answered.size() < query.asked) return;
    if (shown.empty() || query.wantsProps) query.ShowNews();
}

void DataProvider::FilterConstructiveElements(const Words& filterSubType, ObjectType type,
                                              bool removeVariants) {
    const Words wanted = LowerCase(filterSubType);
    currentConstructiveElementsData =
        SelectRecords(allConstructiveElementsData, &ObjectsFromJSon::objects, [&](const ObjectJson& one) {
            return HasAllWords(one.filters.subType, wanted) && (one.low.mainVariant || !removeVariants);
        });
    NetworkEvents::Trigger_ObjectLoaded(type);
}

void DataProvider::FilterConstructiveElementsBySearch(Text filterSubType, ObjectType type,
                                                      bool removeVariants) {
    const std::string text = LowerCase(filterSubType);
    currentConstructiveElementsData =
        SelectRecords(allConstructiveElementsData, &ObjectsFromJSon::objects, [&](const ObjectJson& one) {
            return Matches(one, text) && (one.low.mainVariant || !removeVariants);
        });
    NetworkEvents::Trigger_ObjectLoaded(type);
}

void DataProvider::FilterFloor(const Words& filterSubType, ObjectType type) {
    currentFloorData = OfFamily(allFloorData, filterSubType);
    NetworkEvents::Trigger_ObjectLoaded(type);
}

void DataProvider::FilterWall(const Words& filterSubType, ObjectType type) {
    currentWallData = OfFamily(allWallData, filterSubType);
    NetworkEvents::Trigger_ObjectLoaded(type);
}

void DataProvider::FilterFloorBySearch(Text filterSubType, ObjectType type) {
    currentFloorData = WithText(allFloorData, filterSubType);
    NetworkEvents::Trigger_ObjectLoaded(type);
}

void DataProvider::FilterWallBySearch(Text filterSubType, ObjectType type) {
    currentWallData = WithText(allWallData, filterSubType);
    NetworkEvents::Trigger_ObjectLoaded(type);
}

void DataProvider::FilterVexaObjectsElements(const Words& filterSubType, ObjectType) {
    const Words wanted = LowerCase(filterSubType);
    currentVexaObjectsList =
        SelectRecords(allVexaObjectsList, &VexaAssetList::objectVexa,
                      [&](const ObjectVexa& one) { return HasAllWords(one.filter.subType, wanted); });
}

void DataProvider::FilterVexaObjectsBySearch(Text filterSubType, ObjectType) {
    const std::string text = LowerCase(filterSubType);
    currentVexaObjectsList =
        SelectRecords(allVexaObjectsList, &VexaAssetList::objectVexa, [&](const ObjectVexa& one) {
            return AnyContainsText(one.filter.subType, text) ||
                   ContainsText(one.filter.brandProvider_id, text) || ContainsText(one._id, text) ||
                   ContainsText(one.name, text);
        });
}

bool DataProvider::IsOfChosenBrand(const ObjectJson& object) const {
    return settedBrandsFilters.empty() ||
           (!object.brand.empty() && settedBrandsFilters.contains(LowerCase(object.brand)));
}

}  // namespace app
