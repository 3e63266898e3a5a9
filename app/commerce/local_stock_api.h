// An edition with the products of several retailers: asks whoever has the product's brand, once a run.
#pragma once

#include <memory>

#include "app/commerce/orv_stock_api.h"
#include "app/commerce/tolm_stock_api.h"
#include "app/commerce/zelmora_stock_api.h"

namespace app {

class LocalStockApi final : public StockControlApi {
public:
    void InstallSettings(const ControlStockSettings& settings) override;
    // Until the answer has come, everybody hears CHECKING_STATUS at once, and the answer later. When a part
    // of it couldn't be had, the next one asks again.
    void GetStockData(const std::string& productId, StockReady onProductStockDownloaded,
                      const std::string& brand) override;
    void GetLinkUrl(const std::string& productId, LinkReady onGetLink, const std::string& brand) override;

private:
    struct Stock {
        Prices products;
        ProductStockStatus status;
        std::vector<StockReady> waiting;
    };
    using StockProducts = std::map<std::string, Stock>;

    StockControlApi& GetStockApiWithBrandNameJson(const std::string& brandName);

    OrvStockApi _orvStockApi;
    TolmStockApi _tolmStockApi;
    ZelmoraStockApi _defaultStockApi;
    std::shared_ptr<StockProducts> stockProducts = std::make_shared<StockProducts>();
};

}  // namespace app
