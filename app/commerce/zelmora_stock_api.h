// Editions without a retailer: nobody knows prices, but brands may have pages.
#pragma once

#include "app/commerce/stock_control_api.h"

namespace app {

class ZelmoraStockApi final : public StockControlApi {
public:
    void InstallSettings(const ControlStockSettings& settings) override;
    void GetStockData(Text productId, StockReady onProductStockDownloaded, Text brand) override;
    void GetLinkUrl(Text productId, LinkReady onGetLink, Text brand) override;

private:
    std::string stockURL;
};

}  // namespace app
