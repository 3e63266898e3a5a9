// The cart's lines while the home, the prices and the user's mind change.
#include "app/commerce/buy_cart.h"

#include <fmt/format.h>

#include "app/catalogue/records/object_json.h"
#include "app/commands/job_manager.h"
#include "app/commands/objects/entity_removal_job_command.h"
#include "app/commands/objects/object_3d_installation_job_command.h"
#include "app/commands/objects/object_version_job_command.h"
#include "app/commerce/stock_control_factory.h"
#include "app/commerce/test_retailers.h"
#include "app/home/objects/object_3d_entity.h"
#include "app/home/rooms/test_rooms.h"
#include "app/projects/project_events.h"
#include "app/ui/events/bar_events.h"

namespace app {
namespace {

using Status = ProductStockStatus::Status;

// Gives each test a home with one room of 4 by 3, a sofa and a lamp that the shop sells, and a
// listener that keeps the icon's last number. The answers of the shop are texts by address, which
// a test can change or erase between two questions.
class BuyCartTest : public RetailersTest {
protected:
    explicit BuyCartTest(ClientIdType edition = ClientIdType::Tolm) {  // which answers by product
        Start(edition);
        WorldManager::Instance()->CreateSceneHierarchy();
        test::Home::Rectangle(0, 0, 4, 3);
        Offer("sofa", "87.5", 3);
        Offer("lamp", "20", 3);
        UIEvents::OnUpdateBuyCartIconToNumber.Add(&listener, [this](int number) { icon = number; });
    }

    void Offer(const std::string& id, const std::string& price, int stock) {
        // Doubled braces stand for single ones, so the sofa's answer is
        // [{"price":{"amount":87.5},"stock":3}]. The price comes as text and goes in unquoted, as
        // a number.
        answers["tolm.es/" + id] = fmt::format(R"([{{"price":{{"amount":{}}},"stock":{}}}])", price, stock);
    }
    // Each call makes a new product, even for an id used before. With the word "atrezo" it is a
    // prop that the cart doesn't count.
    static std::shared_ptr<ObjectJson> Product(const std::string& id, const std::string& word = "objeto") {
        const auto product = std::make_shared<ObjectJson>();
        product->_id = id;
        product->filters.subType = {word};
        return product;
    }
    Object3dEntity& Place(const std::shared_ptr<ObjectJson>& product) {
        Do<Object3dInstallationJobCommand>(engine::Vector3{1, 0, 1}, product);
        // Compares the pointer, not the id, so a new Product finds its own object among others
        // with the same id. If the same pointer was placed twice, the first match is returned.
        for (Object3dEntity& object : WorldManager::Instance()->hierarchyIterator->GetAssets()) {
            if (object.m_objectJson == product) return object;
        }
        throw std::logic_error("It wasn't placed");
    }
    template <class Command, class... Data>
    void Do(Data&&... data) {
        JobManager::Instance()->AddJob(std::make_shared<Command>(std::forward<Data>(data)...));
        // Lets frames pass, because the cart counts only in the frame after the change.
        Seconds(0.1);
    }
    void Undo() {
        JobManager::Instance()->UndoJob();
        Seconds(0.1);
    }

    // Such as "2 sofa 87.5, 1 (lamp) 0": what stands in brackets isn't included.
    std::string Lines() {
        // Longer than the 0.3 seconds that the cart waits before it asks for newcomers' prices, so
        // their answers are in unless the network holds them.
        Seconds(0.5);
        std::string text;
        for (const auto& line : cart.Lines()) {
            const char* pattern = line.IncludeInBudget() ? "{}{} {} {}" : "{}{} ({}) {}";
            // The format is chosen while running, which fmt accepts only through runtime. Its
            // first place is for the comma, left empty before the first line.
            text += fmt::format(fmt::runtime(pattern), text.empty() ? "" : ", ", line.quantity,
                                std::string(line.product->_id), line.currentPrice);
        }
        return text;
    }

    BuyCart& cart = BuyCart::Instance();
    // No count gives -1, so a test can tell an icon at 0 from one that was never told.
    int icon = -1;
};

TEST_F(BuyCartTest, FollowsTheHome) {
    const auto sofa = Product("sofa");
    Place(sofa);
    Object3dEntity& second = Place(sofa);
    Place(Product("vase", "atrezo"));
    EXPECT_EQ(Lines(), "2 sofa 87.5");
    EXPECT_EQ(icon, 2);
    // Either sofa would do, since both are the same product and only their number matters.
    Do<EntityRemovalJobCommand>(second);
    EXPECT_EQ(Lines(), "1 sofa 87.5");
    EXPECT_EQ(icon, 1);
    Undo();
    // Changes one sofa for a lamp in place: its line drops to 1 and the lamp gets a line after it.
    // Undone, the lamp's line falls to 0 and vanishes from the list.
    Do<ObjectVersionJobCommand>(second, Product("lamp"));
    EXPECT_EQ(Lines(), "1 sofa 87.5, 1 lamp 20");
    EXPECT_EQ(icon, 2);
    Undo();
    EXPECT_EQ(Lines(), "2 sofa 87.5");
    WorldManager::Instance()->CleanInventory();
    EXPECT_EQ(Lines(), "");
    EXPECT_EQ(icon, 0);
}

TEST_F(BuyCartTest, RemembersWhatIsNotWantedUntilAnotherProjectOpens) {
    Object3dEntity& sofa = Place(Product("sofa"));
    Place(Product("lamp"));
    cart.SetWanted("sofa", false);
    // No time has to pass here, since SetWanted tells the change at once.
    EXPECT_EQ(icon, 1);
    Do<EntityRemovalJobCommand>(sofa);
    EXPECT_EQ(Lines(), "1 lamp 20");
    // The undo brings back an object that was counted before, so the line keeps its refusal and
    // its place ahead of the lamp.
    Undo();
    EXPECT_EQ(Lines(), "1 (sofa) 87.5, 1 lamp 20") << "where and as it was";
    Do<EntityRemovalJobCommand>(sofa);
    // This sofa has a new identity and comes while the line is at 0, so it is wanted again.
    Object3dEntity& another = Place(Product("sofa"));
    EXPECT_EQ(Lines(), "1 sofa 87.5, 1 lamp 20") << "whoever places it anew wants it";
    cart.SetWanted("sofa", false);
    // The line isn't at 0 now, so one more sofa leaves the refusal as it is.
    Place(Product("sofa"));
    EXPECT_EQ(Lines(), "2 (sofa) 87.5, 1 lamp 20") << "as the other one";
    Do<EntityRemovalJobCommand>(another);
    // Only the event is raised and the furniture stays, so the cart counts it from nothing: the
    // lamp comes first, being older than the remaining sofa, and the refusal is forgotten.
    UIEvents::Trigger_ProjectClosed();
    EXPECT_EQ(Lines(), "1 lamp 20, 1 sofa 87.5");
}

TEST_F(BuyCartTest, LeavesOutWhatCantBeHad) {
    Offer("old", "0", -1);
    Place(Product("old"));
    EXPECT_EQ(Lines(), "1 (old) 0");
    // Wanting it makes no difference while it can't be had, and the icon doesn't count it either.
    // The later refusal does last, and keeps it out once the shop has it again.
    cart.SetWanted("old", true);
    EXPECT_EQ(Lines(), "1 (old) 0");
    EXPECT_EQ(icon, 0);
    cart.SetWanted("old", false);
    Offer("old", "10", 3);
    cart.AskForPrices();
    EXPECT_EQ(Lines(), "1 (old) 10") << "nobody wants it any more";
}

TEST_F(BuyCartTest, KeepsWhatIsKnownWhenTheRetailerDoesntAnswer) {
    Place(Product("sofa"));
    EXPECT_EQ(Lines(), "1 sofa 87.5");
    answers.erase("tolm.es/sofa");
    cart.AskForPrices();
    // Leaves the question ample time to fail, after which the old price must still stand.
    Seconds(10);
    EXPECT_EQ(Lines(), "1 sofa 87.5");
}

TEST_F(BuyCartTest, APriceThatTheShopTakesBackIsGone) {
    Place(Product("sofa"));
    // Unlike silence, an answer without a usable price counts: zero, null, words or no amount at
    // all each bring the line to 0. Every round first restores 87.5, so that there is a price to
    // lose.
    for (const char* price : {R"({"amount":0})", R"({"amount":null})", R"({"amount":"agotado"})", "{}"}) {
        SCOPED_TRACE(price);
        Offer("sofa", "87.5", 3);
        cart.AskForPrices();
        EXPECT_EQ(Lines(), "1 sofa 87.5");
        answers["tolm.es/sofa"] = fmt::format(R"([{{"price":{},"stock":3}}])", price);
        // Asks with another object of the same id and past the cart, which must hear of the answer
        // all the same.
        StockControlFactory::Instance().GetStockData(*Product("sofa"));  // by whoever else shows it
        EXPECT_EQ(Lines(), "1 sofa 0");
    }
}

TEST_F(BuyCartTest, SaysSoOfFurnitureThatItLeavesOut) {
    int told = 0;
    cart.onLeftOut.Add(&listener, [&] { ++told; });
    // Far outside the room of 4 by 3.
    const engine::Vector3 garden{10, 0, 10};
    Do<Object3dInstallationJobCommand>(garden, Product("vase", "atrezo"));
    EXPECT_EQ(told, 0) << "it isn't for sale anywhere";
    Do<Object3dInstallationJobCommand>(garden, Product("sofa"));
    EXPECT_EQ(Lines(), "");
    EXPECT_EQ(told, 1);
    // Placed inside, it adds nothing to what is left out, so the sofa in the garden remains the
    // only reason for LeavesOutAny.
    Place(Product("lamp"));
    EXPECT_TRUE(cart.LeavesOutAny());
    // The recount after closing still finds the sofa outside, but no edit came before it and the
    // number hasn't grown.
    UIEvents::Trigger_ProjectClosed();
    Seconds(0.1);
    EXPECT_EQ(told, 1) << "only when it comes there";
}

// This retailer answers in two parts, prices with stock from one service and the status from
// another, so one can come without the other.
struct OrvantaCartTest : BuyCartTest {
    OrvantaCartTest() : BuyCartTest(ClientIdType::Orv) {}
};

TEST_F(OrvantaCartTest, KeepsWhatIsKnownWhenOnlyThePriceComes) {
    answers["stockprice"] = R"({"products_stock_prices":[{"reference":"sofa","price":"100","stock":3}]})";
    answers["statusflow"] = R"({"products":[{"id":"sofa","add_to_cart":"ADD"}]})";
    Place(Product("sofa"));
    EXPECT_EQ(Lines(), "1 sofa 100");
    // The price still comes but no status, and the cart then keeps the whole of what it knew.
    answers.erase("statusflow");
    cart.AskForPrices();
    Seconds(10);
    EXPECT_EQ(Lines(), "1 sofa 100");
}

TEST_F(OrvantaCartTest, OfTwoQuestionsTheLaterOnesAnswerCounts) {
    answers["stockprice"] = R"({"products_stock_prices":[{"reference":"sofa","price":"80"}]})";
    answers["statusflow"] = R"({"products":[{"id":"sofa","add_to_cart":"ADD"}]})";
    // Holds back a question about the sofa while another one brings 80.
    network.held = {
        "https://orv.es:443/services/pallistore-stock-price/v1/pallistore_stockprice_v1?references=sofa"};
    Place(Product("sofa"));
    Place(Product("lamp"));
    cart.AskForPrices();
    EXPECT_EQ(Lines(), "1 sofa 80, 1 lamp 0");
    // The held question is let go only after the price has become 100. Showing 100 would mean that
    // an older question had overruled a later one.
    answers["stockprice"] = R"({"products_stock_prices":[{"reference":"sofa","price":"100"}]})";
    network.held.clear();
    EXPECT_EQ(Lines(), "1 sofa 80, 1 lamp 0");
}

TEST_F(BuyCartTest, TakesPricesThatComeLateNeverOrForNobody) {
    network.held = {"https://tolm.es/sofa", "https://tolm.es/lamp"};
    Place(Product("sofa"));
    Object3dEntity& lamp = Place(Product("lamp"));
    EXPECT_EQ(Lines(), "1 sofa 0, 1 lamp 0");
    EXPECT_EQ(icon, 2) << "the number doesn't wait for prices";
    // Past this time the cart stops waiting, and the status goes back to NONE so that AskForPrices
    // can show that it asks again.
    Seconds(StockControlFactory::PATIENCE + 1);
    EXPECT_EQ(Lines(), "1 sofa 0, 1 lamp 0");
    EXPECT_EQ(cart.Lines()[0].m_itemStatus, Status::NONE);
    cart.AskForPrices();
    // Reads the cart directly, because the test's own Lines would let half a second pass first.
    EXPECT_EQ(cart.Lines()[0].m_itemStatus, Status::CHECKING_STATUS) << "it says that it asks again";
    // Removed without a job, so there is nothing to undo, and closing the project then drops its
    // line for good.
    lamp.DestroyMe();
    UIEvents::Trigger_ProjectClosed();
    network.held.erase("https://tolm.es/lamp");  // answers about a line that is gone
    EXPECT_EQ(Lines(), "1 sofa 0");
    // The sofa's line was made anew after closing, and the answer reaches it by its id.
    network.held.clear();
    EXPECT_EQ(Lines(), "1 sofa 87.5");

    Offer("sofa", "80", 3);
    // The line already has a price, and asking again must replace it rather than only fill in
    // unknown ones.
    cart.AskForPrices();
    EXPECT_EQ(Lines(), "1 sofa 80") << "it has become cheaper since";
}

}  // namespace
}  // namespace app
