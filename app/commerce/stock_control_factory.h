// Where everybody asks what a product costs and whether it can be had. Knows whom this edition asks.
#pragma once

#include <memory>

#include "app/catalogue/catalogue_fwd.h"
#include "app/commerce/stock_control_api.h"
#include "app/core/service.h"

namespace app {

class StockControlFactory : public Service<StockControlFactory> {
public:
    static constexpr double PATIENCE =
        10;  // seconds until a retailer that says nothing counts as one that can't

    // Answers for certain, but now and then twice: first with CHECKING_STATUS, or when a retailer answers
    // after all. Whoever asks looks after itself: by then it may show something else, or be gone.
    void GetStockData(const ObjectJson& product, StockControlApi::StockReady onProductStockDownloaded);
    // The same of many: some retailers tell hundreds in one answer.
    void GetStockDataOfEach(const ObjectJsonList& products, StockControlApi::StockOfEachReady onStock);
    // What it costs usually or now, in the retailer's words, or "N/D". Answers once.
    void GetPrice(const ObjectJson& product, engine::OptionalText ProductStockPrice::*which,
                  std::function<void(const std::string& price)> onPrice);
    void GetStockStatus(const std::vector<std::string>& productIds,
                        StockControlApi::StatusesReady onProductStockStatusDownloaded);
    // Whole web addresses only. There is no answer when the product has no page.
    void GetLinkUrl(const ObjectJson& product, StockControlApi::LinkReady onGetLink);

private:
    StockControlApi& Retailer();

    std::unique_ptr<StockControlApi> stockControlApi;
    std::string asksFor;  // the sign-in for which it was chosen
};

}  // namespace app
