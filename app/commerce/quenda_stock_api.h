// Quenda: its prices are records that designers keep in our own asset store. What has one can be had.
#pragma once

#include "app/commerce/stock_control_api.h"

namespace app {

class QuendaStockApi final : public StockControlApi {
public:
    void GetStockData(const std::string& productId, StockReady onProductStockDownloaded,
                      const std::string& brand) override;
};

}  // namespace app
