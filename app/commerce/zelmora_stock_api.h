// Editions without a retailer: nobody knows prices, but brands may have pages.
#pragma once

#include "app/commerce/stock_control_api.h"

namespace app {

class ZelmoraStockApi final : public StockControlApi {
public:
    void InstallSettings(const ControlStockSettings& settings) override;
    void GetStockData(const std::string& productId, StockReady onProductStockDownloaded,
                      const std::string& brand) override;
    void GetLinkUrl(const std::string& productId, LinkReady onGetLink, const std::string& brand) override;

private:
    std::string stockURL;
};

}  // namespace app
