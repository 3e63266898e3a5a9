// What the furniture of the home costs: a line for each product, with how many of it there are.
#pragma once

#include <functional>
#include <memory>

#include "app/catalogue/catalogue_fwd.h"
#include "app/commerce/buy_cart_items_to_budget.h"
#include "engine/object/object.h"

namespace app {

class ObjectEntity;

class BudgetManager {
public:
    using Items = std::vector<BuyCartItemsToBudget>;

    // What the home has for sale, on hidden walls too; those on floors first.
    static std::vector<engine::Ref<ObjectEntity>> GETObjects();
    static int CountOutsideRooms();  // what is for sale, but in no budget
    static Items GETBudgetItems();   // without their prices
    // Asks the shop for all prices in one question. What has none adds nothing to the total.
    static void GETBuyCartItems(std::function<void(const Items& items, double totalPrice)> onCompleted);
    static int GETNumberBudgetItems(const Items& budget);
};

}  // namespace app
