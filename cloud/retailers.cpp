// Plays the services of the retailers, each in its own words: who may ask, what products cost, how many are
// left, and the pages of their shops. What they know of the demo catalogue is in
// content/catalogue/prices.json.
#include <fmt/format.h>

#include <fstream>
#include <sstream>

#include "app/catalogue/product_stock_price.h"
#include "cloud/secrets.h"
#include "cloud/service.h"
#include "cloud/texts.h"
#include "engine/io/culture.h"

namespace cloud {

namespace {

using Json = nlohmann::ordered_json;

const std::string ORVANTA = "/retailers/orvanta";
const std::string RETAILER_CLIENT = "retailer's client id", RETAILER_SECRET = "retailer's client secret";
constexpr int64_t TOKEN_TIME = 3600;
constexpr int PLENTY = 100;

// --- What they sell ---

Json ReadDemoOffers(const Service& service) {
    std::ifstream file(service.options.content / "catalogue/prices.json");
    return Json::parse(file);
}

// What the catalogue's owner has published, for the price that was typed.
Json ReadTypedOffers(Service& service) {
    Json offers = Json::object();
    for (const Row& row : service.database.Rows(
             "SELECT record FROM assets WHERE type = 'fileFormData' AND id NOT LIKE ? ORDER BY number",
             {PRICE_FILE + "%"})) {
        const Json typed = Json::parse(row.Text(0));
        const auto price = app::ReadPrice(typed.value("price", "")),
                   sale = app::ReadPrice(typed.value("promotionPrice", ""));
        if (!price || !typed.contains("productID")) continue;
        Json& offer =
            offers[typed.at("productID").get<std::string>()] = {{"price", *price}, {"stock", PLENTY}};
        if (sale) offer["sale"] = *sale;
    }
    return offers;
}

// The entry of the version, else that of its model.
Json FindDemoOffer(const Json& offers, const std::string& reference) {
    for (size_t end = reference.size(); end != std::string::npos && end > 0;
         end = reference.find_last_of("-~", end - 1)) {
        const auto offer = offers.find(reference.substr(0, end));
        if (offer != offers.end()) return *offer;
    }
    return nullptr;
}

// All that every shop sells. Only the demo catalogue says with its ids which products are versions of others:
// whatever else is called alike costs something else.
class Offers {
public:
    explicit Offers(Service& service)
        : catalogue(service.demo), demo(ReadDemoOffers(service)), typed(ReadTypedOffers(service)) {}

    // Null for what the retailer doesn't know.
    Json Find(const std::string& reference) const {
        const auto offer = typed.find(reference);
        if (offer != typed.end()) return *offer;
        return catalogue.HasProduct(reference) ? FindDemoOffer(demo, reference) : nullptr;
    }

private:
    const DemoCatalogue& catalogue;
    Json demo, typed;
};

double PriceOf(const Json& offer) {
    return offer.value("sale", offer.at("price").get<double>());
}

std::string NameOf(Service& service, const std::string& reference, const std::string& language) {
    const auto found = service.database.First(
        "SELECT coalesce(json_extract(record, '$.nameLanguage.' || ?), json_extract(record, '$.name')) "
        "FROM catalogue WHERE collection = 'objects' AND id = ?",
        {language, reference});
    return found ? found->Text(0) : reference;
}

// --- Orvanta: who may ask ---

// Made at the first start; people's clients get them with the settings.
std::string Key(Service& service, const std::string& name) {
    const auto found = service.database.First("SELECT value FROM notes WHERE name = ?", {name});
    return found ? found->Text(0) : "";
}

std::string TokenUntil(const std::string& expires, Service& service) {
    return expires + "." + Fingerprint(Key(service, RETAILER_SECRET) + expires);
}

void ReplyToken(Call& call, Service& service) {
    const auto form = call.ReadForm();
    if (!form) return;
    const std::string id = Key(service, RETAILER_CLIENT);
    if (id.empty() || form->Get("client_id") != id ||
        form->Get("client_secret") != Key(service, RETAILER_SECRET)) {
        return call.Refuse(401, "invalid_client");
    }
    if (form->Get("grant_type") != "client_credentials") return call.Refuse(400, "unsupported_grant_type");
    const std::string expires = std::to_string(Now() + TOKEN_TIME);
    call.SetHeader("Cache-Control", "no-store");
    call.Reply({{"access_token", TokenUntil(expires, service)},
                {"scope", "default"},
                {"token_type", "Bearer"},
                {"expires_in", TOKEN_TIME}});
}

bool MayAsk(Call& call, Service& service) {
    const std::string type = "Bearer ", header = call.Header("Authorization");
    const std::string token = header.starts_with(type) ? header.substr(type.size()) : "";
    const std::string expires = token.substr(0, token.find('.'));
    const bool isOurs = !Key(service, RETAILER_CLIENT).empty() && token == TokenUntil(expires, service);
    if (isOurs && std::stoll(expires) > Now()) return true;
    call.Refuse(401, "Invalid token");
    return false;
}

// --- Orvanta: what may be asked, of one product or of many with commas between them ---

Json AboutEach(Call& call, Service& service, const char* name, Json (*describe)(const Json& offer)) {
    std::istringstream references(call.Query("references"));
    const Offers offers(service);
    Json answers = Json::array();
    for (std::string reference; std::getline(references, reference, ',');) {
        const Json offer = offers.Find(reference);
        Json answer{{name, reference}};
        answer.update(offer.is_null() ? Json{{"error", "Invalid reference"}} : describe(offer));
        answers.push_back(answer);
    }
    return answers;
}

void ReplyPrices(Call& call, Service& service) {
    if (!MayAsk(call, service)) return;
    const auto describe = [](const Json& offer) -> Json {
        return {{"price", fmt::format("{:.2f}", offer.at("price").get<double>())},
                {"sale_price", fmt::format("{:.2f}", PriceOf(offer))},
                {"stock", offer.at("stock")}};
    };
    call.Reply({{"products_stock_prices", AboutEach(call, service, "reference", describe)}});
}

void ReplyStatus(Call& call, Service& service) {
    if (!MayAsk(call, service)) return;
    const auto describe = [](const Json& offer) -> Json {
        const int stock = offer.at("stock");
        return {{"add_to_cart", stock < 0 ? "NOT_AVAILABLE" : stock == 0 ? "SOLD_OUT" : "ADD"}};
    };
    call.Reply({{"products", AboutEach(call, service, "id", describe)}});
}

// --- Tolm: everything of a product at once, for anybody ---

void ReplyProduct(Call& call, Service& service) {
    const std::string reference = call.Part(1);
    const Json offer = Offers(service).Find(reference);
    if (offer.is_null()) return call.Reply(Json::array());
    const Json product{{"price", {{"amount", PriceOf(offer)}, {"currency", "EUR"}}},
                       {"stock", offer.at("stock")},
                       {"link", call.Origin() + ORVANTA + "/hogar/search/?s=" + reference}};
    call.Reply(Json::array({product}));
}

// --- Quenda: a file in the asset store for each product that it has ---

void StorePrice(Service& service, const std::string& productId, const Json& offer) {
    const std::string id = PRICE_FILE + productId, type = "fileFormData";
    const Json record{{"_id", id},
                      {"name", type},
                      {"file", type},
                      {"type", type},
                      {"productID", productId},
                      {"price", fmt::format("{:.2f}", offer.at("price").get<double>())},
                      {"promotionPrice", fmt::format("{:.2f}", offer.value("sale", 0.0))},
                      {"author", std::to_string(service.owner)},
                      {"version", id}};
    service.database.Change("INSERT INTO assets (id, author, record) VALUES (?, ?, ?)",
                            {id, service.owner, record.dump()});
}

// --- The page to which the application leads ---

void ShowProduct(Call& call, Service& service) {
    const Texts texts = TextsFor(call, service);
    const std::string reference = call.Query("s");
    const Json offer = Offers(service).Find(reference);
    if (offer.is_null()) {
        return ReplyPage(call, texts, texts.at("SITE_27"), "<p>" + texts.at("SITE_28") + "</p>");
    }
    const int stock = offer.at("stock");
    const char* availability = stock < 0 ? "SITE_29" : stock == 0 ? "SITE_30" : "SITE_31";
    ReplyPage(call, texts, EscapeHtml(NameOf(service, reference, texts.at("LANG_00"))),
              fmt::format("<p>{}€ · {}</p><p>{}</p>",
                          engine::WriteNumber(PriceOf(offer), "#,##0.00", engine::Culture()),
                          texts.at(availability), texts.at("SITE_32")));
}

}  // namespace

void FillPriceFiles(Service& service) {
    const Json offers = ReadDemoOffers(service);
    Database::Transaction transaction(service.database);
    service.database.Change("DELETE FROM assets WHERE id LIKE ?", {PRICE_FILE + "%"});
    for (const Row& row :
         service.database.Rows("SELECT id FROM catalogue WHERE collection = 'objects' AND is_demo")) {
        const Json offer = FindDemoOffer(offers, row.Text(0));
        if (!offer.is_null() && offer.at("stock") > 0) StorePrice(service, row.Text(0), offer);
    }
    transaction.Commit();
}

void MakeRetailerKeys(Service& service) {
    const std::string letters = RandomId() + RandomId() + RandomId();
    service.database.Change(
        "INSERT OR IGNORE INTO notes VALUES (?, ?), (?, ?)",
        {RETAILER_CLIENT, letters.substr(0, 28), RETAILER_SECRET, "_" + letters.substr(28, 27)});
}

Json RetailerKeys(const Call& call, Service& service) {
    return {{"clientId", Key(service, RETAILER_CLIENT)},
            {"clientSecret", Key(service, RETAILER_SECRET)},
            {"webSiteURL", call.Origin() + ORVANTA}};
}

void AddRetailers(Routes& routes) {
    routes.Post(ORVANTA + "/oauth2/token", Access::Anyone, ReplyToken);
    routes.Get(ORVANTA + ":443/services/pallistore-stock-price/v1/pallistore_stockprice_v1", Access::Anyone,
               ReplyPrices);
    routes.Get(ORVANTA + ":443/products/pallistore/statusflow/v1/1\\.0\\.0/statusflow", Access::Anyone,
               ReplyStatus);
    routes.Get(ORVANTA + "/hogar/search/", Access::Anyone, ShowProduct);
    routes.Get("/retailers/tolm/api/es/es/products/([^/]+)", Access::Anyone, ReplyProduct);
}

}  // namespace cloud
