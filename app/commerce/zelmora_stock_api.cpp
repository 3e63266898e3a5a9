#include "app/commerce/zelmora_stock_api.h"

#include <algorithm>

#include "app/core/settings/settings_sections.h"
#include "app/core/texts/lower_case.h"

namespace app {

void ZelmoraStockApi::InstallSettings(const ControlStockSettings& settings) {
    stockURL = settings.stockURL;
}

void ZelmoraStockApi::GetStockData(Text, StockReady onProductStockDownloaded, Text) {
    ProductStockStatus status;
    status.SetStatus(ProductStockStatus::Status::NONE);
    onProductStockDownloaded({}, status);
}

void ZelmoraStockApi::GetLinkUrl(Text, LinkReady onGetLink, Text brand) {
    if (stockURL.empty()) return;
    std::string page = LowerCase(brand);
    std::replace(page.begin(), page.end(), ' ', '_');
    onGetLink(stockURL + page);
}

}  // namespace app
