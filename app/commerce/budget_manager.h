// What the furniture of the home costs: a line for each product, with how many of it there are.
#pragma once

#include <functional>
#include <string>
#include <vector>

namespace app {

struct BuyCartItemsToBudget {
    std::string reference;
    int quantity = 1;
    std::string description;
    float unitPrice = 0;  // in euros; 0 while nobody has told it
    std::string category, brand;
};

class BudgetManager {
public:
    using Items = std::vector<BuyCartItemsToBudget>;

    static Items GETBudgetItems();  // without their prices
    // Asks the shop for all prices at once. What has none adds nothing to the total.
    static void GETBuyCartItems(std::function<void(const Items& items, float totalPrice)> onCompleted);
    static int GETNumberBudgetItems(const Items& budget);
};

}  // namespace app
