// Orvanta: an identity service gives a token for each question, and two services know prices and stock.
#pragma once

#include <memory>

#include "app/commerce/stock_control_api.h"
#include "app/core/settings/settings_sections.h"

namespace app {

class OrvStockApi final : public StockControlApi {
public:
    void InstallSettings(const ControlStockSettings& settings) override { _stockSettings = settings; }
    void GetStockData(const std::string& productId, StockReady onProductStockDownloaded,
                      const std::string& brand) override;
    void GetStockDataOfEach(const ObjectJsonList& products, StockOfEachReady onStock) override;
    void GetStockPrices(const std::string& productId, PricesReady onProductStockPriceDownloaded,
                        const std::string& brand) override;
    void GetStockStatus(const std::vector<std::string>& productIds,
                        StatusesReady onProductStockStatusDownloaded) override;
    void GetLinkUrl(const std::string& productId, LinkReady onGetLink, const std::string& brand) override;

private:
    using Token = std::string;  // as the services want to see it; empty when there is none
    using StatusList = std::vector<ProductStockStatus>;
    struct Answers;
    // What nobody has is asked for less and less often, but still in the same visit.
    struct Pause {
        double end = 0, next = 10;  // seconds

        bool IsOver() const;
        void Begin();
    };

    void GetAccessToken(std::function<void(const Token&)> onTokenResponseReturned) const;
    void GetStockPricesByProductId(const std::string& reference, const Token& token,
                                   PricesReady onProductStockReturned) const;
    void GetProductStatusById(const std::string& references, const Token& token,
                              std::function<void(const StatusList&)> onStatusDownloaded) const;
    // Asks for what is missing of these.
    void Complete(const Answers& known, const Token& token,
                  std::function<void(const Answers&)> onAnswers) const;
    void CompleteEach(const std::shared_ptr<std::vector<Answers>>& known, const Token& token,
                      const StockOfEachReady& onStock) const;
    std::string ServiceAddress(const std::string& path, const std::string& references) const;

    ControlStockSettings _stockSettings;
    // By product: when it is asked for alone again.
    std::shared_ptr<std::map<std::string, Pause>> pauses = std::make_shared<std::map<std::string, Pause>>();
};

}  // namespace app
