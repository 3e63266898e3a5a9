// Whoever knows what products cost and whether they can be had.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "app/commerce/product_stock_price.h"
#include "app/commerce/product_stock_status.h"

namespace app {

class StockControlApi {
public:
    // No prices and NONE when nobody knows.
    using StockReady = std::function<void(const std::optional<ProductsStockPriceCollection>& products,
                                          const ProductStockStatus& status)>;

    virtual ~StockControlApi() = default;

    // Answers once, before the call returns or in a later frame.
    virtual void GetStockData(const std::string& productId, StockReady onProductStockDownloaded) = 0;
};

// For editions without a retailer.
class ZelmoraStockApi final : public StockControlApi {
public:
    void GetStockData(const std::string&, StockReady onProductStockDownloaded) override {
        ProductStockStatus status;
        status.SetStatus(ProductStockStatus::Status::NONE);
        onProductStockDownloaded(std::nullopt, status);
    }
};

}  // namespace app
