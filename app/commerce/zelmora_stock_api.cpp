#include "app/commerce/zelmora_stock_api.h"

#include <algorithm>

#include "app/core/settings/settings_sections.h"
#include "app/core/texts/lower_case.h"

namespace app {

void ZelmoraStockApi::InstallSettings(const ControlStockSettings& settings) {
    stockURL = settings.stockURL;
}

void ZelmoraStockApi::GetStockData(const std::string&, StockReady onProductStockDownloaded,
                                   const std::string&) {
    onProductStockDownloaded({}, ProductStockStatus::Of(ProductStockStatus::Status::NONE));
}

void ZelmoraStockApi::GetLinkUrl(const std::string&, LinkReady onGetLink, const std::string& brand) {
    if (stockURL.empty()) return;
    std::string page = LowerCase(brand);
    std::replace(page.begin(), page.end(), ' ', '_');
    onGetLink(stockURL + page);
}

}  // namespace app
