// What the demo catalogue's products cost and how many are left, in the form that the retailer's own services
// answer. People ask with their sign-in, so that a retailer's keys never have to leave this service.
#include <fmt/format.h>

#include <fstream>

#include "cloud/service.h"

namespace cloud {

namespace {

using Json = nlohmann::ordered_json;

// The entry of the version, else that of its model; null for what the retailer doesn't know.
Json FindOffer(const Service& service, const std::string& reference) {
    std::ifstream file(service.options.content / "catalogue/prices.json");
    const Json offers = Json::parse(file);
    for (size_t end = reference.size(); end != std::string::npos && end > 0;
         end = reference.find_last_of("-~", end - 1)) {
        const auto offer = offers.find(reference.substr(0, end));
        if (offer != offers.end()) return *offer;
    }
    return nullptr;
}

void ReplyPrices(Call& call, Service& service) {
    const std::string reference = call.Query("references");
    const Json offer = FindOffer(service, reference);
    Json answer{{"reference", reference}};
    if (offer.is_null()) {
        answer["error"] = "Invalid reference";
    } else {
        const double price = offer.at("price");
        answer["price"] = fmt::format("{:.2f}", price);
        answer["sale_price"] = fmt::format("{:.2f}", offer.value("sale", price));
        answer["stock"] = offer.at("stock");
    }
    call.Reply({{"products_stock_prices", Json::array({answer})}});
}

void ReplyStatus(Call& call, Service& service) {
    const std::string reference = call.Query("references");
    const Json offer = FindOffer(service, reference);
    Json answer{{"id", reference}};
    if (offer.is_null()) {
        answer["error"] = "Invalid reference";
    } else {
        const int stock = offer.at("stock");
        answer["add_to_cart"] = stock < 0 ? "NOT_AVAILABLE" : stock == 0 ? "SOLD_OUT" : "ADD";
    }
    call.Reply({{"products", Json::array({answer})}});
}

}  // namespace

void AddStock(Routes& routes) {
    routes.Get("/api/stock/prices", Access::SignedIn, ReplyPrices);
    routes.Get("/api/stock/status", Access::SignedIn, ReplyStatus);
}

}  // namespace cloud
