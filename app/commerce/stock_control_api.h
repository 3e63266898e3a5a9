// Whoever knows what products cost and whether they can be had.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "app/catalogue/catalogue_fwd.h"
#include "app/catalogue/product_stock_price.h"
#include "app/catalogue/product_stock_status.h"

namespace app {

struct ControlStockSettings;

// Answers come before the call returns or in a later frame. Some retailers never answer.
class StockControlApi {
public:
    using Prices = std::optional<ProductsStockPriceCollection>;  // nothing when nobody knows
    using PricesReady = std::function<void(const Prices& products)>;
    using StockReady = std::function<void(const Prices& products, const ProductStockStatus& status)>;
    using StockOfEachReady = std::function<void(const std::string& productId, const Prices& products,
                                                const ProductStockStatus& status)>;
    using Statuses = std::map<std::string, ProductStockStatus::Status>;
    using StatusesReady = std::function<void(const Statuses& statuses)>;
    using LinkReady = std::function<void(const std::string& address)>;

    virtual ~StockControlApi() = default;

    virtual void InstallSettings(const ControlStockSettings&) {}
    virtual void GetStockData(const std::string& productId, StockReady onProductStockDownloaded,
                              const std::string& brand) = 0;
    // Of many at once, each in an answer of its own.
    virtual void GetStockDataOfEach(const ObjectJsonList& products, StockOfEachReady onStock);
    virtual void GetStockPrices(const std::string& productId, PricesReady onProductStockPriceDownloaded,
                                const std::string& brand) {
        GetStockData(
            productId,
            [onProductStockPriceDownloaded](const Prices& products, const ProductStockStatus&) {
                onProductStockPriceDownloaded(products);
            },
            brand);
    }
    // Of many at once. Missing are those of which the retailer can't say whether it still sells them.
    virtual void GetStockStatus(const std::vector<std::string>&,
                                StatusesReady onProductStockStatusDownloaded) {
        onProductStockStatusDownloaded({});
    }
    // Of the product's page; there is no answer when it has none.
    virtual void GetLinkUrl(const std::string& /*productId*/, LinkReady, const std::string& /*brand*/) {}
};

}  // namespace app
