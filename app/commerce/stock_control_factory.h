// Where everybody asks what a product costs and whether it can be had. Knows whom this edition asks, and what
// has been answered so far.
#pragma once

#include <map>
#include <memory>
#include <set>

#include "app/catalogue/catalogue_fwd.h"
#include "app/commerce/stock_control_api.h"
#include "app/core/service.h"
#include "engine/time/event.h"
#include "engine/time/promise.h"

namespace app {

class StockControlFactory : public Service<StockControlFactory> {
public:
    static constexpr double PATIENCE =
        10;  // seconds until a retailer that says nothing counts as one that can't

    // The latest that the retailer has said of a product.
    struct Stock {
        StockControlApi::Prices products;  // nothing until the retailer tells them
        ProductStockStatus status = ProductStockStatus::Of(ProductStockStatus::Status::NONE);
    };

    // About a product, whoever has asked: there is an answer, or has been none for long.
    engine::Event<const std::string&> onStock;

    // A question without an answer changes nothing.
    const Stock& StockOf(const std::string& productId) const;
    void GetStockData(const ObjectJson& product);
    // The same of many: some retailers tell hundreds in one answer. Resolves when onStock has come for each.
    engine::Promise<> GetStockDataOfEach(const ObjectJsonList& products);
    // What it costs usually or now, in the retailer's words, or "N/D". Answers once.
    void GetPrice(const ObjectJson& product, engine::OptionalText ProductStockPrice::*which,
                  std::function<void(const std::string& price)> onPrice);
    void GetStockStatus(const std::vector<std::string>& productIds,
                        StockControlApi::StatusesReady onProductStockStatusDownloaded);
    // Whole web addresses only. There is no answer when the product has no page.
    void GetLinkUrl(const ObjectJson& product, StockControlApi::LinkReady onGetLink);

private:
    struct Known : Stock {
        uint64_t pricedBy = 0, toldBy = 0;  // the questions
    };

    StockControlApi& Retailer();
    // Takes in the answers to a question that is about to be asked.
    StockControlApi::StockOfEachReady Expect(std::set<std::string> productIds,
                                             const engine::Promise<>& answered);
    void Learn(uint64_t question, const std::string& productId, const StockControlApi::Prices& products,
               const ProductStockStatus& status);

    std::unique_ptr<StockControlApi> stockControlApi;
    std::string asksFor;  // the sign-in for which it was chosen
    std::map<std::string, Known> known;
    int32_t knownTo = 0;  // the user
    uint64_t lastQuestion = 0, lastOfOthers = 0;
};

}  // namespace app
