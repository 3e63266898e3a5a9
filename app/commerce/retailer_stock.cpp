/*
 * Keeps a set of the ids that are no longer sold and answers from it at once. KeepUpToDate renews
 * the set through StockControlFactory once per PERIOD, while ValidateObjectStatus and
 * GetStockStatus just read it. Until the first answer has come, the set is empty and nothing
 * counts as discontinued.
 */
#include "app/commerce/retailer_stock.h"

#include "app/catalogue/data_provider.h"
#include "app/commerce/stock_control_factory.h"

namespace app {

using Status = ProductStockStatus::Status;

void RetailerStock::OnStart() {
    StartRoutine(KeepUpToDate());
}

engine::Routine RetailerStock::KeepUpToDate() {
    co_await engine::NextFrame();  // people see their projects first
    for (;;) {
        std::vector<std::string> productIds;
        for (const Product& product : DataProvider::Instance().allObjectsData->objects) {
            if (product->IsForSale()) productIds.push_back(product->_id);
        }
        // The answer may come after this component is gone, hence the Ref that is checked before
        // use.
        StockControlFactory::Instance().GetStockStatus(
            productIds,
            [self = engine::Ref<RetailerStock>(*this)](const StockControlApi::Statuses& statuses) {
                if (!self) return;
                // Some of many questions may have failed: what was known before is better than nothing.
                for (const auto& [productId, status] : statuses) {
                    // Products that the answer leaves out keep their former state. A status other
                    // than NOT_AVAILABLE brings a product back.
                    if (status == Status::NOT_AVAILABLE) {
                        self->discontinued.insert(productId);
                    } else {
                        self->discontinued.erase(productId);
                    }
                }
            });
        co_await engine::RealSeconds(PERIOD);
    }
}

void RetailerStock::ValidateObjectStatus(const Product& objectJson,
                                         std::function<void(const Product&)> onCompleted) {
    objectJson->isAvailable = !discontinued.contains(objectJson->_id);
    onCompleted(objectJson);
}

void RetailerStock::GetStockStatus(
    const std::string& productId,
    std::function<void(std::optional<ProductStockStatus>)> onProductStockStatusDownloaded,
    const std::string&) {
    // An empty answer means that nothing is known against the product, not that it is in stock.
    if (!discontinued.contains(productId)) return onProductStockStatusDownloaded({});
    onProductStockStatusDownloaded(ProductStockStatus::Of(Status::NOT_AVAILABLE));
}

}  // namespace app
