// Where everybody asks what a product costs and whether it can be had. Knows whom this edition asks.
#pragma once

#include "app/catalogue/catalogue_fwd.h"
#include "app/commerce/orv_stock_api.h"

namespace app {

// Furniture is; props and what homes are built with aren't.
bool IsForSale(const ObjectJson& product);

class StockControlFactory {
public:
    static StockControlFactory& Instance();

    // Whoever asks looks after itself: the answer may come when it shows something else, or is gone.
    void GetStockData(const ObjectJson& product, StockControlApi::StockReady onProductStockDownloaded);

private:
    StockControlApi& Retailer();

    OrvStockApi orvStockApi;
    ZelmoraStockApi zelmoraStockApi;
};

}  // namespace app
