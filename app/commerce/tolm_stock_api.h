// Tolm: its public catalogue tells everything of a product in one answer.
#pragma once

#include "app/commerce/stock_control_api.h"

namespace app {

class TolmStockApi final : public StockControlApi {
public:
    void InstallSettings(const ControlStockSettings& settings) override;
    void GetStockData(Text productId, StockReady onProductStockDownloaded, Text brand) override;
    void GetLinkUrl(Text productId, LinkReady onGetLink, Text brand) override;

private:
    struct CustomCatalogData;
    // What it says of the product: empty when it doesn't know it, null without an answer.
    void GetCatalogData(Text productId,
                        std::function<void(const CustomCatalogData*)> onStockDataDownloaded) const;

    std::string stockURL;
};

}  // namespace app
