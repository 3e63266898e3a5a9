#include "app/commerce/stock_control_factory.h"

#include <algorithm>
#include <set>

#include "app/catalogue/records/object_json.h"
#include "app/commerce/local_stock_api.h"
#include "app/commerce/quenda_stock_api.h"
#include "app/core/session.h"
#include "app/core/settings/configuration_installer.h"
#include "app/net/usage_metrics.h"
#include "engine/io/http.h"
#include "engine/time/routine.h"

namespace app {

using Status = ProductStockStatus::Status;

// --- Whom to ask ---

// Some people, such as modellers, work without the retailer.
static bool IsExempted() {
    const auto& exempted = ConfigurationInstaller::Instance().Switches().usersWithoutStockApi;
    return std::find(exempted.begin(), exempted.end(), std::to_string(Session::m_userId)) != exempted.end();
}

static std::unique_ptr<StockControlApi> RetailerOf(ClientIdType edition) {
    if (edition == ClientIdType::Quenda) return std::make_unique<QuendaStockApi>();
    if (IsExempted()) return std::make_unique<ZelmoraStockApi>();
    switch (edition) {
        case ClientIdType::Orv:
            return std::make_unique<OrvStockApi>();
        case ClientIdType::Tolm:
            return std::make_unique<TolmStockApi>();
        case ClientIdType::Murvale:
            return std::make_unique<LocalStockApi>();
        case ClientIdType::None:
        case ClientIdType::Trelm:
        case ClientIdType::Quenda:  // which has been answered already
            break;
    }
    return std::make_unique<ZelmoraStockApi>();
}

// Chosen anew for everybody who signs in: the settings come with the sign-in.
StockControlApi& StockControlFactory::Retailer() {
    if (stockControlApi && asksFor == Session::m_token) return *stockControlApi;
    const auto& configuration = ConfigurationInstaller::Instance();
    stockControlApi = RetailerOf(configuration.GetInstallSettings().CLIENT_NAME);
    asksFor = Session::m_token;
    ClientSettings client;
    if (!IsExempted()) configuration.InstallSettings(client);
    stockControlApi->InstallSettings(client.controlStock);
    return *stockControlApi;
}

// --- Questions ---

// Runs the action unless an answer has come by then.
static void GiveUpWithout(const std::shared_ptr<bool>& isAnswered, std::function<void()> action) {
    if (*isAnswered) return;
    engine::Routines::Start([isAnswered, action]() -> engine::Routine {
        co_await engine::RealSeconds(StockControlFactory::PATIENCE);
        if (!*isAnswered) action();
    });
}

static ProductStockStatus Unknown() {
    ProductStockStatus status;
    status.SetStatus(Status::NONE);
    return status;
}

void StockControlFactory::GetStockData(const ObjectJson& product,
                                       StockControlApi::StockReady onProductStockDownloaded) {
    if (!product.IsForSale()) return onProductStockDownloaded({}, Unknown());

    const auto isAnswered = std::make_shared<bool>(false);
    Retailer().GetStockData(
        product._id,
        [isAnswered, onProductStockDownloaded](const auto& products, const ProductStockStatus& status) {
            *isAnswered = status.GetStatus() != Status::CHECKING_STATUS;
            onProductStockDownloaded(products, status);
        },
        product.brand);
    GiveUpWithout(isAnswered, [=] { onProductStockDownloaded({}, Unknown()); });
}

void StockControlFactory::GetStockDataOfEach(const ObjectJsonList& products,
                                             StockControlApi::StockOfEachReady onStock) {
    if (products.empty()) return;
    const auto unanswered = std::make_shared<std::set<std::string>>();
    for (const auto& product : products) unanswered->insert(product->_id);
    const auto isAnswered = std::make_shared<bool>(false);
    Retailer().GetStockDataOfEach(products,
                                  [=](const std::string& productId, const auto& prices, const auto& status) {
                                      if (status.GetStatus() != Status::CHECKING_STATUS)
                                          unanswered->erase(productId);
                                      *isAnswered = unanswered->empty();
                                      onStock(productId, prices, status);
                                  });
    GiveUpWithout(isAnswered, [unanswered, onStock] {
        for (const auto& productId : *unanswered) onStock(productId, {}, Unknown());
    });
}

void StockControlFactory::GetPrice(const ObjectJson& product, engine::OptionalText ProductStockPrice::*which,
                                   std::function<void(const std::string& price)> onPrice) {
    if (!product.IsForSale()) return onPrice(UsageMetrics::NO_PRICE);
    const auto isAnswered = std::make_shared<bool>(false);
    const auto answer = [=](const StockControlApi::Prices& products) {
        const bool isStillAsking = products && products->products_stock_prices.empty();
        if (isStillAsking || std::exchange(*isAnswered, true)) return;
        const std::string price = PriceOf(products) ? products->products_stock_prices[0].*which : "";
        onPrice(price.empty() ? UsageMetrics::NO_PRICE : price);
    };
    Retailer().GetStockPrices(product._id, answer, product.brand);
    GiveUpWithout(isAnswered, [answer] { answer({}); });
}

void StockControlFactory::GetStockStatus(const std::vector<std::string>& productIds,
                                         StockControlApi::StatusesReady onProductStockStatusDownloaded) {
    Retailer().GetStockStatus(productIds, std::move(onProductStockStatusDownloaded));
}

void StockControlFactory::GetLinkUrl(const ObjectJson& product, StockControlApi::LinkReady onGetLink) {
    if (!product.IsForSale()) return;
    const auto check = [onGetLink](const std::string& address) {
        // What a retailer answers could also be a script, or lead into our own service.
        if (engine::Http::IsAddress(address) && !address.starts_with('/')) onGetLink(address);
    };
    Retailer().GetLinkUrl(product._id, check, product.brand);
}

}  // namespace app
