// Whether a category has anything to show, in the catalogue store.
#include <algorithm>
#include <stdexcept>

#include "app/catalogue/catalogue_stock.h"
#include "app/catalogue/category_words.h"
#include "app/catalogue/data_provider.h"

namespace app {
namespace {

// One record must have all the wanted words itself. Without wanted words any record will do, but
// an empty list still answers no.
template <class Record>
bool HasAny(const std::vector<std::shared_ptr<Record>>& records, const std::vector<std::string>& wanted) {
    return std::any_of(records.begin(), records.end(), [&](const std::shared_ptr<Record>& one) {
        return HasAllWords(one->filters.subType, wanted);
    });
}

}  // namespace

// Only furniture may have to wait. The other kinds are answered at once from the full lists, so
// what the browser is filtered to at present doesn't matter.
engine::Promise<bool> DataProvider::IsThereAnyElements(const Words& filterSubType, ObjectType type) {
    // HasAllWords needs lower case, and so does the comparison with PROPS in IsThereFurniture.
    const Words wanted = LowerCase(filterSubType);
    const auto known = [](bool isThereAny) { return engine::Promise<bool>::Resolved(isThereAny); };
    switch (type) {
        case ObjectType::FURNITURE:
            return IsThereFurniture(wanted);
        case ObjectType::CONSTRUCTIVE_ELEMENT:
            return known(HasAny(allConstructiveElementsData->objects, wanted));
        case ObjectType::FLOOR:
            return known(HasAny(allFloorData->materialsInfo, wanted));
        case ObjectType::WALL:
            return known(HasAny(allWallData->materialsInfo, wanted));
        case ObjectType::WALL_BASEBOARD:
            return known(HasAny(allWallBaseboardData->materialsInfo, wanted));
        default:
            throw std::out_of_range("type: " + std::to_string(static_cast<int>(type)));
    }
}

// Props aren't for sale, and one edition shows what is sold out too.
engine::Promise<bool> DataProvider::IsThereFurniture(const Words& wanted) const {
    const bool asksForStock =
        !std::count(wanted.begin(), wanted.end(), PROPS) && !ConfigurationInstaller::Instance().IsMurvale();
    const engine::Promise<bool> isThereAny;
    // The routine gets a copy of the promise that shares its state, so resolving that copy answers
    // the caller.
    engine::Routines::Start(FindFurniture(FurnitureOf(wanted, false), asksForStock, isThereAny));
    return isThereAny;
}

// The search only takes time where a retailer has to answer.
engine::Routine DataProvider::FindFurniture(Condition fits, bool asksForStock,
                                            engine::Promise<bool> isThereAny) const {
    // Holds on to the list: a download may replace allObjectsData while the routine waits for the
    // retailer, and the loop would then run over a list that may be gone.
    const auto all = allObjectsData;
    for (const auto& one : all->objects) {
        // The words are checked first because they cost no question. The retailer is then asked
        // about one product at a time, and no more once one is in stock.
        if (!fits(*one)) continue;
        if (asksForStock) {
            const engine::Promise<bool> isThereStock = co_await IsThereStock(one->_id, one->brand);
            if (!isThereStock.Get()) continue;
        }
        isThereAny.Resolve(true);
        co_return;
    }
    isThereAny.Resolve(false);
}

engine::Promise<bool> DataProvider::IsThereStock(const std::string& productId,
                                                 const std::string& brand) const {
    CatalogueStock* retailer = CatalogueStock::Current();
    if (!retailer) return engine::Promise<bool>::Resolved(true);
    engine::Promise<bool> isThere;
    retailer->GetStockStatus(
        productId,
        [isThere](const std::optional<ProductStockStatus>& answer) {
            using Status = ProductStockStatus::Status;
            // No answer counts as ADD and so as available: a failed question doesn't hide a
            // category. Only NOT_AVAILABLE and NONE speak against the product.
            const Status status = answer ? answer->GetStatus() : Status::ADD;
            isThere.Resolve(status != Status::NOT_AVAILABLE && status != Status::NONE);
        },
        brand);
    return isThere;
}

}  // namespace app
