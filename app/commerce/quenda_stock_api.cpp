/*
 * Looks up the product's record in the asset store and turns it into an answer of one price and a
 * status.
 */
#include "app/commerce/quenda_stock_api.h"

#include "app/net/records/asset_data.h"
#include "app/net/web_api.h"

namespace app {

static constexpr int PLENTY = 100;

void QuendaStockApi::GetStockData(const std::string& productId, StockReady onProductStockDownloaded,
                                  const std::string&) {
    WebApi::Instance()->GetAssetsByFilter(
        productId, [productId, onProductStockDownloaded](const FileFormAssetData& file) {
            // A file without a product id means that no record was found.
            const bool isThere = !file.productID.empty();
            ProductStockPrice price{productId, file.price, file.promotionPrice, isThere ? PLENTY : 0, {}};
            // A promotion price of "0" can't be read as a price. The usual one replaces it, since
            // StockControlFactory::GetPrice hands out the text of the field as it stands.
            if (!ReadPrice(price.sale_price)) price.sale_price = price.price;
            using Status = ProductStockStatus::Status;
            onProductStockDownloaded(ProductsStockPriceCollection{{price}},
                                     ProductStockStatus::Of(isThere ? Status::ADD : Status::SOLD_OUT));
        });
}

}  // namespace app
