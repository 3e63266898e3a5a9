/*
 * Chooses the retailer that fits the edition and the signed-in user, passes questions on to it and
 * keeps what it learns about price and status. Questions about stock go through Retailer, then
 * Expect, which numbers them and watches for products that stay without an answer; Learn files
 * each answer and raises onStock. The numbers decide which of several answers counts and shut out
 * those meant for a former user. GetPrice and GetLinkUrl hand their answers straight to the
 * caller, and nothing of them is kept.
 */
#include "app/commerce/stock_control_factory.h"

#include <algorithm>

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
    // The setting lists ids as text, so the user's number is compared as text, too.
    const auto& exempted = ConfigurationInstaller::Instance().Switches().usersWithoutStockApi;
    return std::find(exempted.begin(), exempted.end(), std::to_string(Session::m_userId)) != exempted.end();
}

static std::unique_ptr<StockControlApi> RetailerOf(ClientIdType edition) {
    // Comes before the exemption, so exempted people get this retailer as well.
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
    // A retailer serves as long as the token stays the same. After that it is replaced, so callers
    // shouldn't keep the reference.
    if (stockControlApi && asksFor == Session::m_token) return *stockControlApi;
    const auto& configuration = ConfigurationInstaller::Instance();
    stockControlApi = RetailerOf(configuration.GetInstallSettings().CLIENT_NAME);
    asksFor = Session::m_token;
    ClientSettings client;
    // For exempted people the settings keep their defaults.
    if (!IsExempted()) configuration.InstallSettings(client);
    stockControlApi->InstallSettings(client.controlStock);
    // A new token for the same user keeps what is known. For another user it is forgotten, and
    // questions asked so far are marked as those of others: if the last was 7, a late answer to 7
    // is dropped and 8 is the first that counts.
    if (std::exchange(knownTo, Session::m_userId) != Session::m_userId) {
        known.clear();
        lastOfOthers = lastQuestion;
    }
    return *stockControlApi;
}

// --- Questions ---

void StockControlFactory::GetStockData(const ObjectJson& product) {
    // There is nothing to ask, but listeners are told at once so that they needn't wait.
    if (!product.IsForSale()) return onStock.Raise(product._id);
    // Has to come before Expect. If another user has signed in, it marks the questions numbered so
    // far as foreign, and this one would be among them.
    StockControlApi& retailer = Retailer();
    const auto take = Expect({product._id}, {});
    const auto takeIt = [take, id = std::string(product._id)](const auto& products, const auto& status) {
        take(id, products, status);
    };
    retailer.GetStockData(product._id, takeIt, product.brand);
}

engine::Promise<> StockControlFactory::GetStockDataOfEach(const ObjectJsonList& products) {
    // The promise is resolved when the last missing product is told, which would never happen with
    // none.
    if (products.empty()) return engine::Promise<>::Resolved();
    std::set<std::string> productIds;
    // A set, so a product that is listed twice is waited for once.
    for (const auto& product : products) productIds.insert(product->_id);
    const engine::Promise<> answered;
    StockControlApi& retailer = Retailer();
    retailer.GetStockDataOfEach(products, Expect(std::move(productIds), answered));
    return answered;
}

void StockControlFactory::GetPrice(const ObjectJson& product, engine::OptionalText ProductStockPrice::*which,
                                   std::function<void(const std::string& price)> onPrice) {
    if (!product.IsForSale()) return onPrice(UsageMetrics::NO_PRICE);
    const engine::Promise<std::string> answered;
    answered.Then(std::move(onPrice));
    const auto answer = [=](const StockControlApi::Prices& products) {
        // An empty list is the interim answer of a retailer that is still asking; the real one
        // follows.
        const bool isStillAsking = products && products->products_stock_prices.empty();
        if (isStillAsking) return;
        // PriceOf only checks that there is a readable price. What is handed on is the retailer's
        // own text of the chosen field, or NO_PRICE if that is empty.
        const std::string price = PriceOf(products) ? products->products_stock_prices[0].*which : "";
        answered.Resolve(price.empty() ? UsageMetrics::NO_PRICE : price);
    };
    Retailer().GetStockPrices(product._id, answer, product.brand);
    // Retailers may answer before the call returns, and then there is nothing to wait for.
    // Otherwise an empty answer after PATIENCE leads to NO_PRICE.
    if (!answered.IsPending()) return;
    engine::Routines::Start([answer]() -> engine::Routine {
        co_await engine::RealSeconds(PATIENCE);
        answer({});
    });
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

// --- Answers ---

const StockControlFactory::Stock& StockControlFactory::StockOf(const std::string& productId) const {
    // Lets a reference be returned for unknown products, too, without adding them to the map.
    static const Stock NOTHING;
    const auto found = known.find(productId);
    return found == known.end() ? NOTHING : found->second;
}

StockControlApi::StockOfEachReady StockControlFactory::Expect(std::set<std::string> productIds,
                                                              const engine::Promise<>& answered) {
    // Shared by the callback, which crosses products off, and the routine below, which looks at
    // what is left.
    const auto missing = std::make_shared<std::set<std::string>>(std::move(productIds));
    const StockControlApi::StockOfEachReady take =
        [self = engine::Ref(*this), question = ++lastQuestion, missing, answered](
            const std::string& productId, const auto& products, const ProductStockStatus& status) {
            // The product stays among the missing until a final status comes.
            if (!self || status.GetStatus() == Status::CHECKING_STATUS) return;  // so far
            self->Learn(question, productId, products, status);
            missing->erase(productId);
            if (missing->empty()) answered.Resolve();
        };
    // Some tell of one product after the other: as long as answers come, the next one may, too.
    engine::Routines::Start([take, missing]() -> engine::Routine {
        // With three missing, one answer within PATIENCE makes it two and earns another wait. If
        // it is still two after that, both are told as NONE.
        size_t before = 0;
        do {
            before = missing->size();
            co_await engine::RealSeconds(PATIENCE);
        } while (missing->size() < before);
        // Goes through a copy, because take erases each id from the set itself.
        for (const std::string& productId : std::set(*missing))
            take(productId, {}, ProductStockStatus::Of(Status::NONE));
    });
    return take;
}

// They come in any order: that to a later question counts.
void StockControlFactory::Learn(uint64_t question, const std::string& productId,
                                const StockControlApi::Prices& products, const ProductStockStatus& status) {
    if (question <= lastOfOthers) return;  // who has left
    Known& product = known[productId];
    // If question 5 is answered before question 4, the late answer to 4 changes nothing. Price and
    // status have their own numbers, as an answer may bring just one of them. An answer without
    // prices leaves the known ones in place.
    if (products && question >= product.pricedBy) {
        product.products = products;
        product.pricedBy = question;
    }
    if (status.WasTold() && question >= product.toldBy) {
        product.status = status;
        product.toldBy = question;
    }
    // Raised even if nothing has changed, so that listeners know the wait is over.
    onStock.Raise(productId);
}

}  // namespace app
