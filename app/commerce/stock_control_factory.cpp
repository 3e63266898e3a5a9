#include "app/commerce/stock_control_factory.h"

#include <algorithm>

#include "app/catalogue/category_words.h"
#include "app/catalogue/records/object_json.h"
#include "app/core/settings/configuration_installer.h"
#include "app/game_manager.h"

namespace app {

bool IsForSale(const ObjectJson& product) {
    return !AnyContainsText(product.filters.subType, PROPS) &&
           product.type.find("constructiveObject") == std::string::npos;
}

StockControlFactory& StockControlFactory::Instance() {
    static StockControlFactory instance;
    return instance;
}

void StockControlFactory::GetStockData(const ObjectJson& product,
                                       StockControlApi::StockReady onProductStockDownloaded) {
    StockControlApi& asked = IsForSale(product) ? Retailer() : zelmoraStockApi;
    asked.GetStockData(product._id, std::move(onProductStockDownloaded));
}

// The retailer answers only who has signed in, and some people, such as modellers, work without it.
StockControlApi& StockControlFactory::Retailer() {
    const auto& configuration = ConfigurationInstaller::Instance();
    const auto& exempted = configuration.Switches().usersWithoutStockApi;
    const std::string user = std::to_string(GameManager::m_userId);
    const bool mayAsk =
        !GameManager::m_token.empty() && std::find(exempted.begin(), exempted.end(), user) == exempted.end();
    if (mayAsk && configuration.GetInstallSettings().CLIENT_NAME == ClientIdType::Orv) return orvStockApi;
    return zelmoraStockApi;
}

}  // namespace app
