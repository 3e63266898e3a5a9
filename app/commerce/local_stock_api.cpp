/*
 * Chooses a retailer's service by brand and remembers the answers by product. The first question
 * about a product enters it as CHECKING_STATUS; those who ask meanwhile join its waiting list and
 * send no question of their own. The answer is told to all who wait, and it is kept only when it
 * has both prices and a status.
 */
#include "app/commerce/local_stock_api.h"

#include "app/core/settings/configuration_installer.h"

namespace app {

void LocalStockApi::InstallSettings(const ControlStockSettings& settings) {
    _orvStockApi.InstallSettings(settings);
    _tolmStockApi.InstallSettings(settings);
    ControlStockSettings ours;
    ours.stockURL = ConfigurationInstaller::Instance().GetInstallSettings().WEB_SITE_URL + "galeria/";
    _defaultStockApi.InstallSettings(ours);
}

StockControlApi& LocalStockApi::GetStockApiWithBrandNameJson(const std::string& brandName) {
    // The names must match exactly; any other brand, also an empty one, goes to the default
    // service.
    if (brandName == "ORV") return _orvStockApi;
    if (brandName == "TOLM") return _tolmStockApi;
    return _defaultStockApi;
}

void LocalStockApi::GetStockData(const std::string& productId, StockReady onProductStockDownloaded,
                                 const std::string& brand) {
    constexpr auto CHECKING = ProductStockStatus::Status::CHECKING_STATUS;
    const Stock unknown{ProductsStockPriceCollection(), ProductStockStatus::Of(CHECKING), {}};
    // An entry that is there already stays as it is; `unknown` goes in only for a new product.
    Stock& stock = stockProducts->try_emplace(productId, unknown).first->second;
    const bool isKnown = stock.status.GetStatus() != CHECKING;
    // Read before the own callback joins the list; afterwards the first question would look asked
    // already, and none would be sent.
    const bool isAsked = !stock.waiting.empty();
    if (!isKnown) stock.waiting.push_back(onProductStockDownloaded);
    onProductStockDownloaded(stock.products, stock.status);
    if (isKnown || isAsked) return;
    GetStockApiWithBrandNameJson(brand).GetStockData(
        productId,
        [stockProducts = stockProducts, productId](const Prices& products, const ProductStockStatus& status) {
            // The entry is taken out and, if complete, put back finished before anybody is told.
            // Whoever asks again from within its callback then finds the answer or starts a new
            // question, and the list being told doesn't change.
            const auto asked = stockProducts->extract(productId);
            if (products && status.GetStatus() != ProductStockStatus::Status::NONE)
                stockProducts->emplace(productId, Stock{products, status, {}});
            for (const StockReady& tell : asked.mapped().waiting) tell(products, status);
        },
        {});
}

void LocalStockApi::GetLinkUrl(const std::string& productId, LinkReady onGetLink, const std::string& brand) {
    GetStockApiWithBrandNameJson(brand).GetLinkUrl(productId, std::move(onGetLink), brand);
}

}  // namespace app
