#include "app/commerce/tolm_stock_api.h"

#include "app/core/settings/settings_sections.h"
#include "app/net/web_api.h"
#include "engine/io/json.h"
#include "engine/io/record_description.h"
#include "engine/io/record_json.h"

namespace app {

namespace {

struct ProductPrice {
    engine::Json amount;

    ZELMORA_RECORD(ProductPrice, amount)
};

}  // namespace

struct TolmStockApi::CustomCatalogData {
    ProductPrice price;
    int32_t stock = -1;
    engine::OptionalText link;

    ZELMORA_RECORD(CustomCatalogData, price, stock, link)
};

void TolmStockApi::InstallSettings(const ControlStockSettings& settings) {
    stockURL = settings.stockURL;
}

void TolmStockApi::GetCatalogData(const std::string& productId,
                                  std::function<void(const CustomCatalogData*)> onStockDataDownloaded) const {
    WebApi::Instance()->GetCall(stockURL + engine::Http::Escape(productId), {},
                                [onStockDataDownloaded](const engine::OptionalText& answer) {
                                    const auto found = engine::ReadJson<std::vector<engine::Json>>(answer);
                                    if (!found) return onStockDataDownloaded(nullptr);
                                    CustomCatalogData data;
                                    if (!found->empty())
                                        engine::FillFromJson(data, engine::ToText(found->front()));
                                    onStockDataDownloaded(&data);
                                });
}

void TolmStockApi::GetStockData(const std::string& productId, StockReady onProductStockDownloaded,
                                const std::string&) {
    GetCatalogData(productId, [productId, onProductStockDownloaded](const CustomCatalogData* data) {
        using Status = ProductStockStatus::Status;
        if (!data) return onProductStockDownloaded({}, ProductStockStatus::Of(Status::NONE));
        const bool isKnown = data->stock >= 0;
        ProductStockStatus status = ProductStockStatus::Of(isKnown ? Status::ADD : Status::NONE);
        if (!isKnown) status.error = "Unknown product";
        const engine::OptionalText price = PriceText(data->price.amount);
        onProductStockDownloaded(ProductsStockPriceCollection{{{productId, price, price, data->stock, {}}}},
                                 status);
    });
}

void TolmStockApi::GetLinkUrl(const std::string& productId, LinkReady onGetLink, const std::string&) {
    GetCatalogData(productId, [onGetLink](const CustomCatalogData* data) {
        if (data && !data->link.empty()) onGetLink(data->link);
    });
}

}  // namespace app
