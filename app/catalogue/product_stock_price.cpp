#include "app/catalogue/product_stock_price.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/io/culture.h"
#include "engine/io/json.h"

namespace app {

int Price::Saving() const {
    return now < usual ? static_cast<int>(std::lround(100 - now / usual * 100)) : 0;
}

static double InWholeCents(double euros) {
    return std::round(euros * 100) / 100;
}

std::optional<Price> PriceOf(const std::optional<ProductsStockPriceCollection>& products) {
    if (!products || products->products_stock_prices.empty()) return std::nullopt;
    const ProductStockPrice& product = products->products_stock_prices.front();
    if (product.error == "Invalid reference") return std::nullopt;
    const auto usual = ReadPrice(product.price);
    const auto now = product.sale_price.empty() ? usual : ReadPrice(product.sale_price);
    if (!now) return std::nullopt;
    return Price{InWholeCents(usual.value_or(*now)), InWholeCents(*now)};
}

engine::OptionalText PriceText(const nlohmann::ordered_json& price) {
    if (price.is_number()) return fmt::format("{:.2f}", price.get<double>());
    return price.is_string() ? engine::OptionalText(price.get<std::string>()) : engine::OptionalText();
}

// Whether the euros of a price are digits, with the same mark after each group of three or none.
static bool HasSoundGroups(const std::string& euros) {
    size_t at = euros.find_first_of(".,");
    if (at == std::string::npos) return true;
    const char mark = euros[at];
    if (at == 0 || at > 3 || euros[0] == '0') return false;
    for (; at < euros.size(); at += 4) {
        if (euros[at] != mark || euros.find_first_of(".,", at + 1) < std::min(at + 4, euros.size()))
            return false;
    }
    return at == euros.size();
}

// The last mark is the decimal one, unless there are several of its kind, or it is a single point with three
// digits after it: "1.299" are thousands, "84,915" aren't.
std::optional<double> ReadPrice(const std::string& text) {
    constexpr double MOST = 1e9;  // whatever says more is a mistake, and too much for the cart's sums
    std::string number = text;
    for (const std::string decoration : {"€", "EUR", "\u00A0", "\u202F", " ", "'"}) {
        for (size_t at; (at = number.find(decoration)) != std::string::npos;)
            number.erase(at, decoration.size());
    }
    if (number.find_first_not_of("0123456789.,") != std::string::npos) return std::nullopt;
    std::string cents;
    if (const size_t last = number.find_last_of(".,"); last != std::string::npos) {
        const bool isRepeated = number.find(number[last]) < last;
        const bool isPointOfThousands =
            number.find_first_of(".,") == last && number[last] == '.' && number.size() - last == 4;
        if (!isRepeated && !isPointOfThousands) {
            cents = "." + number.substr(last + 1);
            number.erase(last);
        }
    }
    if (!HasSoundGroups(number)) return std::nullopt;
    std::erase_if(number, [](char c) { return c == '.' || c == ','; });
    const auto price = engine::ReadNumber(number + cents, engine::INVARIANT);
    return price && *price > 0 && *price <= MOST ? price : std::nullopt;
}

std::string WritePrice(double euros) {
    return engine::WriteNumber(euros, "#,##0.00", engine::Culture()) + "€";
}

}  // namespace app
