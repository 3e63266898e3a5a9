// Tolm: its public catalogue tells everything of a product in one answer.
#pragma once

#include "app/commerce/stock_control_api.h"

namespace app {

class TolmStockApi final : public StockControlApi {
public:
    void InstallSettings(const ControlStockSettings& settings) override;
    void GetStockData(const std::string& productId, StockReady onProductStockDownloaded,
                      const std::string& brand) override;
    void GetLinkUrl(const std::string& productId, LinkReady onGetLink, const std::string& brand) override;

private:
    struct CustomCatalogData;
    // What it says of the product: empty when it doesn't know it, null without an answer.
    void GetCatalogData(const std::string& productId,
                        std::function<void(const CustomCatalogData*)> onStockDataDownloaded) const;

    std::string stockURL;
};

}  // namespace app
