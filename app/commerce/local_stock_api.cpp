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

StockControlApi& LocalStockApi::GetStockApiWithBrandNameJson(Text brandName) {
    if (brandName == "ORV") return _orvStockApi;
    if (brandName == "TOLM") return _tolmStockApi;
    return _defaultStockApi;
}

void LocalStockApi::GetStockData(Text productId, StockReady onProductStockDownloaded, Text brand) {
    const auto known = stockProducts->find(productId);
    if (known != stockProducts->end()) {
        const Stock stock = known->second;
        return onProductStockDownloaded(stock.products, stock.status);
    }
    Stock checking{.products = ProductsStockPriceCollection(), .status = {}};
    checking.status.SetStatus(ProductStockStatus::Status::CHECKING_STATUS);
    stockProducts->emplace(productId, checking);
    onProductStockDownloaded(checking.products, checking.status);
    GetStockApiWithBrandNameJson(brand).GetStockData(
        productId,
        [stockProducts = stockProducts, productId, onProductStockDownloaded](
            const Prices& products, const ProductStockStatus& status) {
            (*stockProducts)[productId] = {products, status};
            onProductStockDownloaded(products, status);
        },
        {});
}

void LocalStockApi::GetLinkUrl(Text productId, LinkReady onGetLink, Text brand) {
    GetStockApiWithBrandNameJson(brand).GetLinkUrl(productId, std::move(onGetLink), brand);
}

}  // namespace app
