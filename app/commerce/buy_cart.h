// The cart: a line for each product in the home, which stays true while the home and the prices change.
#pragma once

#include <set>

#include "app/commerce/buy_cart_ui_element.h"
#include "app/core/service.h"
#include "engine/time/event.h"
#include "engine/time/promise.h"
#include "engine/time/routine.h"

namespace app {

class BuyCart : public Service<BuyCart> {
public:
    static constexpr double PERIOD = 60;  // seconds after which prices may be others

    BuyCart();  // follows the home from now on

    engine::Event<> onChanged;
    engine::Event<> onLeftOut;  // people have put furniture where the cart doesn't count it

    // In the order in which the products came into the home, with as many as people want of each.
    std::vector<BuyCart_UIElement> Lines() const;
    bool LeavesOutAny() const { return leftOut > 0; }
    void SetWanted(const std::string& productId, bool isWanted);
    // Until there are more or fewer in the home.
    void SetQuantity(const std::string& productId, int quantity);
    void AskForPrices();  // for whoever begins to look: says so where none is known
    // For whoever goes on looking. Resolves when the retailer has answered, or said nothing for long.
    engine::Promise<> RefreshPrices();

private:
    void Empty();  // for the next project
    void FollowHome();
    engine::Routine CountInNextFrame();
    void Count();
    engine::Routine AskForNewcomers();
    void ShowStock(const std::string& productId);
    void TellChange();
    BuyCart_UIElement* Find(const std::string& productId);

    std::vector<BuyCart_UIElement> lines;  // also of what has left the home: undone, it is as it was
    std::set<uint64_t> counted;            // every object of the home that ever was, by its identity
    ObjectJsonList newcomers;              // whose prices haven't been asked for yet
    int leftOut = 0;                       // pieces outside the rooms, which no budget has
    bool willCount = false, wasEdited = false;
};

}  // namespace app
