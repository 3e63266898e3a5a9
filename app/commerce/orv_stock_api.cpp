/*
 * Asks Orvanta's services for prices and statuses. Each question starts with GetAccessToken;
 * Complete then asks both services side by side and brings their answers together in Answers. Long
 * lists go out in parts, and products that a joint answer leaves incomplete are asked for alone,
 * in a few chains run by CompleteEach. Without a token the questions end at once with empty
 * answers, so the callbacks are still reached. The callbacks carry copies of this object, which
 * share one map of pauses.
 */
#include "app/commerce/orv_stock_api.h"

#include <algorithm>

#include "app/catalogue/records/object_json.h"
#include "app/core/settings/configuration_installer.h"
#include "app/net/web_api.h"
#include "engine/io/json.h"
#include "engine/io/record_description.h"
#include "engine/io/record_json.h"
#include "engine/time/clock.h"

namespace app {
namespace {

constexpr size_t AT_ONCE = 100;  // products in one question, so that its address doesn't grow too long
// Questions about one product each that run together: people may want to save meanwhile.
constexpr int SINGLE_QUESTIONS = 3;
constexpr double PATIENCE = 10;  // seconds; nobody asks on where one answer takes longer

struct TokenResponse {
    engine::OptionalText access_token, scope, token_type, expires_in;

    ZELMORA_RECORD(TokenResponse, access_token, scope, token_type, expires_in)
};

struct OrvantaPrice {
    engine::OptionalText reference;
    engine::Json price, sale_price;
    int32_t stock = 0;
    engine::OptionalText error;

    ZELMORA_RECORD(OrvantaPrice, reference, price, sale_price, stock, error)
};

struct PriceAnswer {
    std::vector<OrvantaPrice> products_stock_prices;

    ZELMORA_RECORD(PriceAnswer, products_stock_prices)
};

struct StatusAnswer {
    std::vector<ProductStockStatus> products;

    ZELMORA_RECORD(StatusAnswer, products)
};

}  // namespace

// --- The services. Whoever waits for them may outlive this object, so each answer brings along a copy ---

void OrvStockApi::GetAccessToken(std::function<void(const Token&)> onTokenResponseReturned) const {
    const ControlStockSettings& ours = _stockSettings;
    // Without a client there is nothing to ask with. The callback then runs within this very call,
    // so callers must have their state ready before they ask.
    if (ours.clientId.empty()) return onTokenResponseReturned("");
    WebApi::Instance()->PostCall(
        ours.identityURL + "/oauth2/token", {},
        {{"client_id", ours.clientId}, {"client_secret", ours.clientSecret}, {"grant_type", ours.grantType}},
        [onTokenResponseReturned](const engine::OptionalText& answer) {
            const auto token = engine::ReadJson<TokenResponse>(answer);
            const bool isSound = token && !token->access_token.empty();
            // The type goes in front because the token is sent as it is in the Authorization
            // header, for example "Bearer abc". An answer that can't be read or holds no token
            // gives the empty token.
            onTokenResponseReturned(isSound ? token->token_type + " " + token->access_token : "");
        });
}

void OrvStockApi::GetStockPricesByProductId(const std::string& reference, const Token& token,
                                            PricesReady onProductStockReturned) const {
    if (token.empty()) return onProductStockReturned({});
    const std::string path = ":443/services/pallistore-stock-price/v1/pallistore_stockprice_v1?";
    WebApi::Instance()->GetCall(
        ServiceAddress(path, reference), {{"Authorization", token}},
        [onProductStockReturned](const engine::OptionalText& answer) {
            const auto found = engine::ReadFlatJson<PriceAnswer>(answer);
            // No prices are passed on as empty Prices, not as a collection without entries:
            // AreComplete and Complete look only at whether there is a collection.
            if (found->products_stock_prices.empty()) return onProductStockReturned({});
            ProductsStockPriceCollection products;
            for (const OrvantaPrice& one : found->products_stock_prices)
                products.products_stock_prices.push_back(
                    {one.reference, PriceText(one.price), PriceText(one.sale_price), one.stock, one.error});
            onProductStockReturned(products);
        });
}

void OrvStockApi::GetProductStatusById(const std::string& references, const Token& token,
                                       std::function<void(const StatusList&)> onStatusDownloaded) const {
    if (token.empty()) return onStatusDownloaded({});
    const std::string path = ":443/products/pallistore/statusflow/v1/1.0.0/statusflow?";
    WebApi::Instance()->GetCall(
        ServiceAddress(path, references) + "&siteId=orvStore", {{"Authorization", token}},
        [onStatusDownloaded](const engine::OptionalText& answer) {
            StatusList products = engine::ReadJson<StatusAnswer>(answer)->products;
            for (ProductStockStatus& one : products) {
                // A product reported with an error stays in the list as NONE. It therefore counts
                // as answered in AreComplete and isn't asked for again.
                const bool isKnown = one.error.empty();
                one.SetStatus(isKnown ? one.GetStatus() : ProductStockStatus::Status::NONE);
            }
            onStatusDownloaded(products);
        });
}

std::string OrvStockApi::ServiceAddress(const std::string& path, const std::string& references) const {
    const bool isProduction = ConfigurationInstaller::Instance().IsProductionEnvironment();
    return (isProduction ? _stockSettings.prodBaseApiPriceURL : _stockSettings.devBaseApiPriceURL) + path +
           "references=" + engine::Http::Escape(references);
}

// --- Questions about many, and what their answers say of one ---

using References = std::vector<std::string>;

// Cuts the list into parts of at most AT_ONCE, in its order: 250 products give 100, 100 and 50. An
// empty list gives no parts.
static std::vector<References> InParts(const References& productIds) {
    std::vector<References> parts;
    for (size_t first = 0; first < productIds.size(); first += AT_ONCE) {
        const auto begin = productIds.begin() + static_cast<std::ptrdiff_t>(first);
        parts.emplace_back(begin,
                           begin + static_cast<std::ptrdiff_t>(std::min(AT_ONCE, productIds.size() - first)));
    }
    return parts;
}

static std::string Joined(const References& some) {
    std::string joined;
    // The comma comes only before the second and later ones: "a", "b" and "c" give "a,b,c".
    for (const auto& reference : some) joined += (joined.empty() ? "" : ",") + reference;
    return joined;
}

// What is known about one question. Its references are a single product or several joined by
// commas, and whichever of prices and statuses is empty is what Complete still asks for.
struct OrvStockApi::Answers {
    std::string references;  // of what was asked for
    Prices products;
    StatusList statuses;

    bool AreComplete() const { return products && !statuses.empty(); }
    ProductStockStatus Status() const {
        // The first status speaks for the whole answer, so this makes sense for a single product;
        // answers about many go through About first.
        return statuses.empty() ? ProductStockStatus::Of(ProductStockStatus::Status::NONE) : statuses.front();
    }
    // Where it was asked for alone, the services may leave its name out.
    Answers About(const std::string& productId) const {
        // An entry without a name is accepted only if the question was about this product alone.
        // In an answer to "a,b" it could belong to either, so it is left out for both.
        const auto isMeant = [&](const engine::OptionalText& name) {
            return name == productId || (name.empty() && references == productId);
        };
        Answers one{productId, {}, {}};
        if (products) {
            for (const ProductStockPrice& price : products->products_stock_prices) {
                // The first matching price wins; later ones for the same product are passed over.
                if (!one.products && isMeant(price.reference))
                    one.products = ProductsStockPriceCollection{{price}};
            }
        }
        std::copy_if(statuses.begin(), statuses.end(), std::back_inserter(one.statuses),
                     [&](const ProductStockStatus& status) { return isMeant(status.id); });
        return one;
    }
};

// A new pause has its end at 0, so a product that never failed may be asked for right away.
bool OrvStockApi::Pause::IsOver() const {
    return engine::Frame::RealTime() >= end;
}

void OrvStockApi::Pause::Begin() {
    constexpr double LONGEST = 300;
    // The present length is used before it is doubled: failures in a row wait 10, 20, 40, 80, 160
    // and then 300 seconds each.
    end = engine::Frame::RealTime() + next;
    next = std::min(next * 2, LONGEST);
}

// --- What is asked ---

void OrvStockApi::GetStockData(const std::string& productId, StockReady onProductStockDownloaded,
                               const std::string&) {
    // The copy of this object keeps the settings at hand until the token comes, even if the
    // original is gone by then.
    GetAccessToken([services = *this, productId, onProductStockDownloaded](const Token& token) {
        services.Complete({productId, {}, {}}, token, [onProductStockDownloaded](const Answers& answers) {
            onProductStockDownloaded(answers.products, answers.Status());
        });
    });
}

void OrvStockApi::GetStockDataOfEach(const ObjectJsonList& products, StockOfEachReady onStock) {
    std::vector<std::string> productIds;
    for (const auto& product : products) productIds.push_back(product->_id);
    GetAccessToken([services = *this, productIds, onStock](const Token& token) {
        // One token serves all the parts, and their questions go out without waiting for each
        // other.
        for (const References& some : InParts(productIds)) {
            services.Complete({Joined(some), {}, {}}, token, [=](const Answers& answers) {
                // Shared by the chains started below, which take their products from it until it
                // is empty.
                const auto incomplete = std::make_shared<std::vector<Answers>>();
                for (const std::string& id : some) {
                    const Answers one = answers.About(id);
                    // Asking alone pays only with a token, when the question was about several,
                    // when something is missing and when the product's pause is over. The order
                    // matters: the pause comes last, since looking it up creates an entry for the
                    // product.
                    const bool isAskedAlone = !token.empty() && some.size() > 1 && !one.AreComplete() &&
                                              (*services.pauses)[id].IsOver();
                    // A product that is put aside isn't told what is known so far; it hears the
                    // result of its own question. The others are told now, even if a part is
                    // missing.
                    isAskedAlone ? incomplete->push_back(one) : onStock(id, one.products, one.Status());
                }
                // Each chain asks for its next product only after an answer, so at most three
                // products of this part are in question together. Chains that find the list empty
                // end at once.
                for (int i = 0; i < SINGLE_QUESTIONS; ++i) services.CompleteEach(incomplete, token, onStock);
            });
        }
    });
}

void OrvStockApi::Complete(const Answers& known, const Token& token,
                           std::function<void(const Answers&)> onAnswers) const {
    const auto answers = std::make_shared<Answers>(known);
    // 2, 1 or 0 questions. They are counted before the first is sent, because an answer may come
    // within the call: counted one by one, the first would already look like the last. Callers
    // must leave something missing, as with 0 onAnswers would never run.
    const auto missing = std::make_shared<int>(!known.products + known.statuses.empty());
    // Whichever answer comes last hands over both; their order doesn't matter.
    const auto finish = [=] {
        if (--*missing == 0) onAnswers(*answers);
    };
    if (!known.products) {
        GetStockPricesByProductId(known.references, token, [=](const Prices& products) {
            answers->products = products;
            finish();
        });
    }
    if (known.statuses.empty()) {
        GetProductStatusById(known.references, token, [=](const StatusList& statuses) {
            answers->statuses = statuses;
            finish();
        });
    }
}

// Not every service answers a question about many for each of them.
void OrvStockApi::CompleteEach(const std::shared_ptr<std::vector<Answers>>& known, const Token& token,
                               const StockOfEachReady& onStock) const {
    if (known->empty()) return;
    // Copied because pop_back destroys the element. It is taken out before the question is sent,
    // so no other chain gets the same product.
    const Answers one = known->back();
    known->pop_back();
    const double end = engine::Frame::RealTime() + PATIENCE;
    // If the prices were known from the joint question, only the status is asked for here, and the
    // other way round.
    Complete(one, token, [=, services = *this](const Answers& answers) {
        const Answers found = answers.About(one.references);
        // Success forgets the pause, so a later failure starts again at 10 seconds; a failure
        // starts the pause or makes the next one longer.
        found.AreComplete() ? void(services.pauses->erase(one.references))
                            : (*services.pauses)[one.references].Begin();
        onStock(one.references, found.products, found.Status());
        // A chain goes on only if this answer took less than PATIENCE. A slow service thus ends
        // its chains one by one, each with the answer it was waiting for.
        if (engine::Frame::RealTime() < end) services.CompleteEach(known, token, onStock);
    });
}

void OrvStockApi::GetStockPrices(const std::string& productId, PricesReady onProductStockPriceDownloaded,
                                 const std::string&) {
    // Unlike GetStockData this asks the price service alone and leaves the pauses as they are.
    GetAccessToken([services = *this, productId, onProductStockPriceDownloaded](const Token& token) {
        services.GetStockPricesByProductId(productId, token, onProductStockPriceDownloaded);
    });
}

void OrvStockApi::GetStockStatus(const std::vector<std::string>& productIds,
                                 StatusesReady onProductStockStatusDownloaded) {
    GetAccessToken([services = *this, productIds, onProductStockStatusDownloaded](const Token& token) {
        const auto statuses = std::make_shared<Statuses>();
        const auto parts = InParts(productIds);
        // The number of parts is fixed before the first question, for the same reason as in
        // Complete. The parts fill one map, and the callback runs once, after the last of them.
        const auto missing = std::make_shared<size_t>(parts.size());
        for (const References& some : parts) {
            services.GetProductStatusById(Joined(some), token, [=](const StatusList& products) {
                // Keyed by the name the service gives; products it leaves out are missing from the
                // map.
                for (const ProductStockStatus& one : products) (*statuses)[one.id] = one.GetStatus();
                if (--*missing == 0) onProductStockStatusDownloaded(*statuses);
            });
        }
    });
}

void OrvStockApi::GetLinkUrl(const std::string& productId, LinkReady onGetLink, const std::string&) {
    // Without a web site there is no link, and onGetLink isn't called at all.
    if (_stockSettings.webSiteURL.empty()) return;
    onGetLink(_stockSettings.webSiteURL + "/hogar/search/?v=Hogar&s=" + engine::Http::Escape(productId) +
              "&hierarchy=hogar%2Cmuebles&deep_search=&stype=text_box");
}

}  // namespace app
