/*
 * Tests how the objects of a home become budget lines, and that a request for prices completes.
 * Both tests furnish a rectangular room through the fixture and read the result from
 * BudgetManager.
 */
#include "app/commerce/budget_manager.h"

#include "app/home/shell/wall_visibility.h"
#include "app/home/test_products.h"

namespace app {
namespace {

using BudgetTest = test::ProductsTest;

TEST_F(BudgetTest, HasALineForEachProductThatIsForSale) {
    const Location& room = home.Rectangle(0, 0, 4, 3);
    const auto shelf = AddProduct("shelf", {"muebles", "estanterias"});
    shelf->name = "Estante";
    shelf->brand = "ORV";
    const auto sofa = AddProduct("sofa", {"objeto"});
    Place(sofa, {1, 0, 1});
    Place(shelf, {2, 0, 1});
    // Only the shelf and the sofa are expected below, so this product mustn't count as for sale.
    Place(AddProduct("vase", {"Atrezo"}), {3, 0, 1});
    const auto hang = [&](const std::shared_ptr<ObjectJson>& product) {
        test::Hang(product, test::WallOf(room, 1), {2, 1, 3});
    };
    hang(shelf);
    hang(AddProduct("door", {"Puerta"}));
    hang(AddProduct("window", {"ventanas"}));

    const auto budget = BudgetManager::GETBudgetItems();
    ASSERT_EQ(budget.size(), 2u);
    // Joined, the two also show that the category is empty: the sofa has only one word.
    EXPECT_EQ(budget[0].reference + budget[0].category, "sofa");
    EXPECT_EQ(
        budget[1].reference + " " + budget[1].description + " " + budget[1].category + " " + budget[1].brand,
        "shelf Estante estanterias ORV");
    EXPECT_EQ(budget[1].quantity, 2) << "one stands, one hangs";
    // One sofa and two shelves.
    EXPECT_EQ(BudgetManager::GETNumberBudgetItems(budget), 3);

    test::WallOf(room, 1).GetWallVisibility().SetHideWall();
    EXPECT_EQ(BudgetManager::GETNumberBudgetItems(BudgetManager::GETBudgetItems()), 3) << "hidden, not gone";
}

TEST_F(BudgetTest, IsCompleteWithoutARetailerToo) {
    // Neither -1 nor 9 can be a result here, so the checks show that the callback has run.
    float total = -1;
    size_t lines = 9;
    const auto ask = [&] {
        BudgetManager::GETBuyCartItems([&](const auto& items, float totalPrice) {
            lines = items.size();
            total = totalPrice;
        });
        EXPECT_TRUE(home.application.Until([&] { return total == 0; }));
    };
    ask();
    EXPECT_EQ(lines, 0u);
    // Otherwise the zero of the first request would end the second wait at once.
    total = -1;
    home.Rectangle(0, 0, 4, 3);
    Place(AddProduct("sofa", {"objeto"}), {1, 0, 1});
    ask();
    EXPECT_EQ(lines, 1u);
}

}  // namespace
}  // namespace app
