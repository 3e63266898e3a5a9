// The catalogue's panel with 5,000 products: how soon it answers, and what scrolling costs.
#include "app/catalogue/categories.h"
#include "app/catalogue/test_catalogue.h"
#include "app/interface.h"
#include "app/ui/events/browser_events.h"
#include "app/ui/events/panel_events.h"
#include "app/view/test_view.h"
#include "bench/ratios.h"
#include "engine/ui/build.h"

namespace {

using namespace app;

constexpr int PRODUCTS = 5000, FEW = 100, ROUNDS = 20, STEPS = 60;
constexpr double SCREEN_FRAME = 1.0 / 60;

// Gives every product a picture of its own.
class Server final : public TestServer {
    // Answers within the call, so that no waiting for pictures gets into the measured times.
    void GetImageById(const std::string&, const std::string&, const std::string&,
                      TextureReady ready) override {
        ready(engine::Texture::FromColor(engine::Color::White()));
    }
};

// Has everything in stock.
class Retailer final : public TestRetailer {
    void ValidateObjectStatus(const Product& product, std::function<void(const Product&)> ready) override {
        ready(product);
    }
    void GetStockStatus(const std::string&, std::function<void(std::optional<ProductStockStatus>)> ready,
                        const std::string&) override {
        ready({});
    }
};

// Flattens the menu in its own order. An item with a subcategory gives the actions below it and
// not its own: A, B with C and D below it, then E yield A, C, D, E.
std::vector<std::string> Lists(const CategoryData& menu) {
    std::vector<std::string> lists;
    for (const CategoryItemData& item : menu.items) {
        if (!item.subCategory) {
            lists.push_back(item.action);
            continue;
        }
        for (const std::string& below : Lists(*item.subCategory)) lists.push_back(below);
    }
    return lists;
}

class Shop {
public:
    // The order counts: the catalogue is read before the interface is made and the panel opened,
    // so the panel has the products from the start. The last second lets it settle before anything
    // is timed.
    Shop() {
        const std::vector<std::string> lists = Lists(*CategoriesOf(PanelType::ASSETS));
        TestList products("objects");
        for (size_t i = 0; i < PRODUCTS; ++i) {
            const std::string number = std::to_string(i);
            // The remainder deals the products out evenly over the lists: with 3 lists, product 4
            // goes to the second. There must be at least one list, since a remainder by zero is
            // undefined.
            std::vector<std::string> words{"objeto", "muebles del hogar", lists[i % lists.size()]};
            // The first 100 products also get this word, which gives ScrollStep a short list to
            // hold against the one of 5,000.
            if (i < FEW) words.push_back("pocos");
            products.Add(
                "producto-" + number, words,
                R"("name": "Butaca Marea )" + number +
                    R"(", "nameLanguage": {"en": "Marea armchair"}, "thumbnail": "p.png", "brand": ")" +
                    (i % 2 ? "ORV" : "LINDE") + R"(", "low": {"mainVariant": true, "model3D_id": ")" +
                    number + "\"}");
        }
        auto& catalogue = DataProvider::Instance();
        const auto isRead = catalogue.DeserializeObjectsJson(products.Json());
        view.application.Until([&] { return !isRead.IsPending(); }, 10);
        MakeInterface();
        UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::ASSETS, {});
        view.application.Seconds(1);
    }

    // From what people do until they see the answer.
    double Answer(const std::function<void()>& action) {
        // The frame is timed together with the action, because work that the action leaves to the
        // next frame is part of the wait.
        return BestSeconds(ROUNDS, [&] {
            action();
            view.application.Frames();
        })[0];
    }
    double Search(const std::string& text) {
        return Answer([&] { UIEvents::Trigger_SearchAssets(text); });
    }
    // Through the products with that word: the first time makes rows that the others use again. It takes so
    // little that the best of a few times is still chance.
    double ScrollStep(const std::string& word) {
        UIEvents::Trigger_ShowAssetList({word}, ObjectType::FURNITURE);
        // The new list gets a few frames before its size is read, and these stay outside the
        // measured time.
        view.application.Frames(5);
        auto& scroll = *engine::Scene::Find<engine::RowList>()->Get<engine::ScrollView>();
        // Every round takes the same way, from the middle of the list in 60 steps of 40, the last
        // one 2,360 further on.
        const float middle = scroll.Content()->Size().y / 2;
        const auto scrollOn = [&] {
            for (int i = 0; i < STEPS; ++i) {
                scroll.SetOffset({0, middle + static_cast<float>(i) * 40});
                view.application.Frames();
            }
        };
        return BestSeconds(ROUNDS, scrollOn)[0] / STEPS;
    }

private:
    // Server and retailer are declared before the view, so they exist before its application
    // starts and are destroyed after it.
    Server server;
    Retailer retailer;
    TestView view;
};

}  // namespace

int main() {
    Shop shop;
    double search = 0;
    // The slowest of three texts counts: a word that is in every name, one narrowed by a number,
    // and one that no name contains.
    for (const char* text : {"butaca", "marea 49", "nada de eso"})
        search = std::max(search, shop.Search(text));
    const double category =
        shop.Answer([] { UIEvents::Trigger_ShowAssetList({"objeto"}, ObjectType::FURNITURE); });
    UIEvents::Trigger_BreadCrumbLink(0);
    const double brands = shop.Answer([] {
        auto& chosen = DataProvider::Instance().settedBrandsFilters;
        // Each call flips the filter between "orv" and a name that no product has. With a fixed
        // choice, later rounds might find nothing to change.
        chosen = chosen.contains("orv") ? std::set<std::string>{"none"} : std::set<std::string>{"orv"};
        UIEvents::Trigger_ApplyCatalogBrandFilters();
    });
    // The flipping leaves a brand chosen, which must not narrow the lists that are scrolled next.
    DataProvider::Instance().settedBrandsFilters.clear();
    std::fprintf(stderr, "A search takes %.1f ms, a category %.1f, other brands %.1f\n", search * 1e3,
                 category * 1e3, brands * 1e3);
    // A share of 1 is a whole frame of 16.7 ms, so a search of 5 ms gives 0.3.
    PrintRatio("Searching 5,000 products, share of a 60 Hz frame", search / SCREEN_FRAME, 1);
    PrintRatio("Opening a category of 5,000, share of a 60 Hz frame", category / SCREEN_FRAME, 1);
    PrintRatio("Choosing other brands, share of a 60 Hz frame", brands / SCREEN_FRAME, 1);

    double step = 0;
    // The first function also leaves its latest time in `step`, for the line printed below.
    const double ratio = RatioInTurns(
        ROUNDS, [&] { return step = shop.ScrollStep("objeto"); }, [&] { return shop.ScrollStep("pocos"); });
    std::fprintf(stderr, "A step of scrolling takes %.3f ms\n", step * 1e3);
    PrintRatio("Scrolling 5,000 products against 100, time of a step", ratio, 1.1);
}
