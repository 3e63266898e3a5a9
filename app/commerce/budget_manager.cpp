#include "app/commerce/budget_manager.h"

#include <algorithm>

#include "app/catalogue/category_words.h"
#include "app/catalogue/records/object_json.h"
#include "app/commerce/culture_utils.h"
#include "app/commerce/product_stock_price.h"
#include "app/commerce/stock_control_factory.h"
#include "app/home/objects/object_3d_entity.h"
#include "app/home/objects/wall_object_3d_entity.h"
#include "app/home/tree/scene_hierarchy_iterator.h"
#include "app/home/world_manager.h"

namespace app {

using Products = std::vector<std::shared_ptr<ObjectJson>>;

Products BudgetManager::GETProducts() {
    const SceneHierarchyIterator& home = *WorldManager::Instance()->hierarchyIterator;
    Products products;
    const auto add = [&products](const std::shared_ptr<ObjectJson>& product) {
        if (product && product->IsForSale()) products.push_back(product);
    };
    for (const Object3dEntity& object : home.GetAssets()) add(object.m_objectJson);
    for (const WallObject3dEntity& object : home.GetWallObject3dAssets()) {
        const auto& product = object.m_objectJson;
        const auto is = [&](const char* word) { return AnyContainsText(product->filters.subType, word); };
        if (product && !is("puerta") && !is("ventana")) add(product);
    }
    return products;
}

static BudgetManager::Items LinesOf(const Products& products) {
    BudgetManager::Items lines;
    for (const auto& product : products) {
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
    return LinesOf(GETProducts());
}

void BudgetManager::GETBuyCartItems(std::function<void(const Items&, double)> onCompleted) {
    const Products products = GETProducts();
    struct Question {
        Items items;
        size_t answers = 0;
        MoneySum total = {};
    };
    const auto question = std::make_shared<Question>(Question{.items = LinesOf(products)});
    const size_t count = question->items.size();
    if (count == 0) return onCompleted({}, 0);
    for (size_t i = 0; i < count; ++i) {
        const auto product = std::find_if(products.begin(), products.end(), [&](const auto& one) {
            return one->_id == question->items[i].reference;
        });
        StockControlFactory::Instance().GetSalePrice(
            **product, [question, count, i, onCompleted](const std::string& price) {
                auto& [items, answers, total] = *question;
                items[i].unitPrice = ReadPrice(price).value_or(0);
                total.Add(items[i].unitPrice, items[i].quantity);
                if (++answers == count) onCompleted(items, total.Euros());
            });
    }
}

int BudgetManager::GETNumberBudgetItems(const Items& budget) {
    int number = 0;
    for (const auto& line : budget) number += line.quantity;
    return number;
}

}  // namespace app
