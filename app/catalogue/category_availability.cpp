// Whether a category has anything to show, in the catalogue store.
#include <algorithm>
#include <stdexcept>

#include "app/catalogue/catalogue_stock.h"
#include "app/catalogue/category_words.h"
#include "app/catalogue/data_provider.h"

namespace app {
namespace {

constexpr size_t RECORDS_A_FRAME = 30;

template <class Record>
bool HasAny(const std::vector<std::shared_ptr<Record>>& records, const std::vector<std::string>& wanted) {
    return std::any_of(records.begin(), records.end(), [&](const std::shared_ptr<Record>& one) {
        if constexpr (std::is_same_v<Record, ObjectVexa>) {
            return HasAllWords(one->filter.subType, wanted);
        } else {
            return HasAllWords(one->filters.subType, wanted);
        }
    });
}

std::shared_ptr<const ObjectJsonList> ListOf(const std::shared_ptr<ObjectsFromJSon>& all) {
    return {all, &all->objects};
}

}  // namespace

engine::Promise<bool> DataProvider::CheckDataAvailability(const Words& filterSearchText, ObjectType type) {
    Trigger_StoreNewSearch([=] { Instance().CheckDataAvailability(filterSearchText, type); });
    return IsThereAnyElements(filterSearchText, type);
}

engine::Promise<bool> DataProvider::IsThereAnyElements(const Words& filterSubType, ObjectType type) {
    const Words wanted = LowerCase(filterSubType);
    const auto scan = [&](const std::shared_ptr<const ObjectJsonList>& collection, bool asksForStock) {
        engine::Promise<bool> isThereAny;
        engine::Routines::Start(ScanForElements(collection, wanted, asksForStock, isThereAny));
        return isThereAny;
    };
    const auto known = [](bool isThereAny) { return engine::Promise<bool>::Resolved(isThereAny); };

    switch (type) {
        case ObjectType::FURNITURE:
            if (ConfigurationInstaller::Instance().IsMurvale()) {
                return known(HasAny(ApplyFilterByBrands(allObjectsData->objects), wanted));
            }
            if (std::count(filterSubType.begin(), filterSubType.end(), PROPS) > 0) {
                return scan(OfChosenBrands(ListOf(allObjectsData)), false);
            }
            return scan(OfChosenBrands(NonProps()), true);
        case ObjectType::CONSTRUCTIVE_ELEMENT:
            return scan(ListOf(allConstructiveElementsData), false);
        case ObjectType::FLOOR:
            return known(HasAny(allFloorData->materialsInfo, wanted));
        case ObjectType::WALL:
            return known(HasAny(allWallData->materialsInfo, wanted));
        case ObjectType::WALL_BASEBOARD:
            return known(HasAny(allWallBaseboardData->materialsInfo, wanted));
        case ObjectType::WALL_CEILING_CORNICE:
            return known(HasAny(allWallCeilingCorniceData->materialsInfo, wanted));
        case ObjectType::HDRI:
            return known(HasAny(allHdriMaterialsData->materialsInfo, wanted));
        case ObjectType::VEXA_OBJECT:
            return known(HasAny(allVexaObjectsList->objectVexa, wanted));
        default:
            throw std::out_of_range("type: " + std::to_string(static_cast<int>(type)));
    }
}

std::shared_ptr<const ObjectJsonList> DataProvider::OfChosenBrands(
    const std::shared_ptr<const ObjectJsonList>& all) const {
    if (settedBrandsFilters.empty()) return all;
    return std::make_shared<const ObjectJsonList>(ApplyFilterByBrands(*all));
}

const std::shared_ptr<const ObjectJsonList>& DataProvider::NonProps() {
    if (_atrezoObjectJsonsCollection && !_atrezoObjectJsonsCollection->empty())
        return _atrezoObjectJsonsCollection;
    auto nonProps = std::make_shared<ObjectJsonList>();
    for (const auto& one : allObjectsData->objects) {
        if (!AnyContainsText(one->filters.subType, PROPS)) nonProps->push_back(one);
    }
    return _atrezoObjectJsonsCollection = nonProps;
}

engine::Routine DataProvider::ScanForElements(std::shared_ptr<const ObjectJsonList> collection, Words words,
                                              bool asksForStock, engine::Promise<bool> isThereAny) const {
    for (size_t i = 0; i < collection->size(); ++i) {
        if (i % RECORDS_A_FRAME == 0) co_await engine::NextFrame();
        const ObjectJson& one = *(*collection)[i];
        if (!HasAllWords(one.filters.subType, words)) continue;
        if (asksForStock) {
            const engine::Promise<bool> isThereStock = co_await IsThereStock(one._id, one.brand);
            if (!isThereStock.Get()) continue;
        }
        isThereAny.Resolve(true);
        co_return;
    }
    isThereAny.Resolve(false);
}

engine::Promise<bool> DataProvider::IsThereStock(Text productId, Text brand) const {
    CatalogueStock* retailer = CatalogueStock::Current();
    if (!retailer) return engine::Promise<bool>::Resolved(true);
    engine::Promise<bool> isThere;
    retailer->GetStockStatus(
        productId,
        [isThere](const std::optional<ProductStockStatus>& answer) {
            using Status = ProductStockStatus::Status;
            const Status status = answer ? answer->GetStatus() : Status::ADD;
            isThere.Resolve(status != Status::NOT_AVAILABLE && status != Status::NONE);
        },
        brand);
    return isThere;
}

}  // namespace app
