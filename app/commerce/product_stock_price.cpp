/*
 * Turns the texts that retailers send into amounts and back. PriceOf reads the first product of an
 * answer through ReadPrice, Saving compares the two amounts, and WritePrice shows one in the
 * current culture. A text that isn't a positive number counts as no price.
 */
#include "app/commerce/product_stock_price.h"

#include <cmath>

#include "engine/io/culture.h"

namespace app {

// In whole percent: 75 instead of 100 gives 25.
int Price::Saving() const {
    return now < usual ? static_cast<int>(std::lround(100 - now / usual * 100)) : 0;
}

std::optional<Price> PriceOf(const std::optional<ProductsStockPriceCollection>& products) {
    if (!products || products->products_stock_prices.empty()) return std::nullopt;
    const ProductStockPrice& product = products->products_stock_prices.front();
    const auto usual = ReadPrice(product.price), now = ReadPrice(product.sale_price);
    if (!usual && !now) return std::nullopt;
    // A missing amount takes the value of the other. The fallback is worked out even when it isn't
    // needed, so it must pick one that exists.
    return Price{usual.value_or(*(now ? now : usual)), now.value_or(*(usual ? usual : now))};
}

// The last mark is the decimal one, unless three digits follow as after thousands.
std::optional<double> ReadPrice(const std::string& text) {
    // In "1.299" four characters are left from the mark on, so it is dropped: 1299. In "1.234,50"
    // three are left, so the comma becomes the point.
    const size_t last = text.find_last_of(".,");
    const bool hasCents = last != std::string::npos && text.size() - last != 4;
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '.' && text[i] != ',') {
            plain += text[i];
        } else if (hasCents && i == last) {
            plain += '.';
        }
    }
    const auto price = engine::ReadNumber(plain, engine::INVARIANT);
    return price && *price > 0 ? price : std::nullopt;
}

std::string WritePrice(double euros) {
    return engine::WriteNumber(euros, "#,##0.00", engine::Culture()) + "€";
}

}  // namespace app
