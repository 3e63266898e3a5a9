/*
 * Turns the objects for sale in the home into budget lines, one for each product, and fills in
 * their prices on request. GETObjects selects the objects and LinesOf groups them by product.
 * GETBuyCartItems then waits for the stock data and passes lines and total to a callback, while
 * GETBudgetItems gives the lines at once without prices.
 */
#include "app/commerce/budget_manager.h"

#include <algorithm>
#include <set>

#include "app/catalogue/category_words.h"
#include "app/catalogue/product_stock_price.h"
#include "app/catalogue/records/object_json.h"
#include "app/commerce/stock_control_factory.h"
#include "app/home/objects/object_3d_entity.h"
#include "app/home/objects/wall_object_3d_entity.h"
#include "app/home/tree/scene_hierarchy_iterator.h"
#include "app/home/world_manager.h"

namespace app {

using Objects = std::vector<engine::Ref<ObjectEntity>>;

Objects BudgetManager::GETObjects() {
    const SceneHierarchyIterator& home = *WorldManager::Instance()->hierarchyIterator;
    Objects objects;
    const auto add = [&objects](ObjectEntity& object) {
        // Objects without a product record are passed over, so callers of GETObjects may use
        // m_objectJson unchecked.
        if (object.m_objectJson && object.m_objectJson->IsForSale()) objects.emplace_back(object);
    };
    for (Object3dEntity& object : home.GetAssets()) add(object);
    for (WallObject3dEntity& object : home.GetWallObject3dAssets()) {
        const auto& product = object.m_objectJson;
        const auto is = [&](const char* word) { return AnyContainsText(product->filters.subType, word); };
        // The product must be tested first, because the lambda reads through it. Doors and windows
        // are left out even if they are for sale.
        if (product && !is("puerta") && !is("ventana")) add(object);
    }
    return objects;
}

int BudgetManager::CountOutsideRooms() {
    int number = 0;
    for (const ObjectEntity& object :
         WorldManager::Instance()->hierarchyIterator->GetAllFloorAssetsWithoutLocation())
        number += object.m_objectJson && object.m_objectJson->IsForSale();
    return number;
}

static BudgetManager::Items LinesOf(const Objects& objects) {
    BudgetManager::Items lines;
    for (const auto& object : objects) {
        const auto& product = object->m_objectJson;
        // Lines stand in the order in which their products first appear, which puts those on
        // floors first.
        const auto known = std::find_if(lines.begin(), lines.end(),
                                        [&](const auto& line) { return line.reference == product->_id; });
        if (known != lines.end()) {
            ++known->quantity;
            continue;
        }
        const auto& words = product->filters.subType;
        lines.push_back({.reference = product->_id,
                         .description = product->name,
                         .category = words.size() > 1 ? words[1] : "",
                         .brand = product->brand});
    }
    return lines;
}

BudgetManager::Items BudgetManager::GETBudgetItems() {
    return LinesOf(GETObjects());
}

void BudgetManager::GETBuyCartItems(std::function<void(const Items&, double)> onCompleted) {
    const Objects objects = GETObjects();
    std::set<std::string> known;
    ObjectJsonList products;
    for (const auto& object : objects) {
        // Ten chairs of one kind put a single product in the question.
        if (known.insert(object->m_objectJson->_id).second) products.push_back(object->m_objectJson);
    }
    // The answer may come after this function has returned, so the lambda owns its lines and the
    // callback. The lines are counted now: later changes to the home don't alter them.
    const auto complete = [items = LinesOf(objects), onCompleted]() mutable {
        for (auto& line : items) {
            const auto price = PriceOf(StockControlFactory::Instance().StockOf(line.reference).products);
            // Zero marks a line without a price, and the PDF shows it as such.
            line.unitPrice = price ? price->now : 0;
        }
        onCompleted(items, BuyCartItemsToBudget::Total(items));
    };
    StockControlFactory::Instance().GetStockDataOfEach(products).Then(complete);
}

int BudgetManager::GETNumberBudgetItems(const Items& budget) {
    int number = 0;
    for (const auto& line : budget) number += line.quantity;
    return number;
}

}  // namespace app
