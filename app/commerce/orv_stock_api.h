// Orvanta's prices and stock. The cloud service asks for them on the user's behalf: it has the retailer's
// keys.
#pragma once

#include "app/commerce/stock_control_api.h"

namespace app {

class OrvStockApi final : public StockControlApi {
public:
    void GetStockData(const std::string& productId, StockReady onProductStockDownloaded) override;
};

}  // namespace app
