// What a retailer says of a product's price, and how people read it.
#pragma once

#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <vector>

#include "engine/io/optional_text.h"

namespace app {

struct ProductStockPrice {
    engine::OptionalText reference;
    engine::OptionalText price;       // the usual one
    engine::OptionalText sale_price;  // what it costs now, where that was said
    int32_t stock = 0;                // negative: no longer sold
    engine::OptionalText error;
};

struct ProductsStockPriceCollection {
    std::vector<ProductStockPrice> products_stock_prices;  // only the first counts
};

// In euros.
struct Price {
    double usual = 0, now = 0;

    int Saving() const;  // in percent
};

// Nothing when the retailer knows no price.
std::optional<Price> PriceOf(const std::optional<ProductsStockPriceCollection>& products);
// A price in a retailer's JSON as a text that says the same. A number is what it is: 84.915 are no thousands.
engine::OptionalText PriceText(const nlohmann::ordered_json& price);
// Retailers and people write "1299.5", "1299,50" and "1.299,50". Nothing when it isn't more than 0.
std::optional<double> ReadPrice(const std::string& text);
std::string WritePrice(double euros);  // "1.299,50€"

}  // namespace app
