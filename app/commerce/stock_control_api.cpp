/*
 * Asks about each product by itself, for retailers that can't answer about many at once.
 */
#include "app/commerce/stock_control_api.h"

#include "app/catalogue/records/object_json.h"

namespace app {

void StockControlApi::GetStockDataOfEach(const ObjectJsonList& products, StockOfEachReady onStock) {
    for (const auto& product : products) {
        const std::string& id = product->_id;
        // The id is copied into the callback, as the answer may come in a later frame.
        GetStockData(
            id, [id, onStock](const auto& prices, const auto& status) { onStock(id, prices, status); },
            product->brand);
    }
}

}  // namespace app
