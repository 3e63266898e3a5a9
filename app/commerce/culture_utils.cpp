/*
 * Works out the tax contained in a price and writes a saving as an amount with its percentage.
 */
#include "app/commerce/culture_utils.h"

#include "app/catalogue/product_stock_price.h"
#include "engine/io/culture.h"

namespace app {

double CultureUtils::CalculateVAT(double price) {
    // The price already includes the tax, so the share is 21/121: of 121 it is 21, and of 100 it
    // is 17.3553, rounded to 17.36.
    return std::nearbyint(price * 100 * ivaPercent / (100 + ivaPercent)) / 100;
}

std::string CultureUtils::WriteSaving(double normalPrice, double currentPrice) {
    if (normalPrice <= currentPrice) return {};
    // Rounded to hundredths of a percent: from 80 to 70 the share is 0.125, then 1250, then 12.5.
    const double percent = std::nearbyint((normalPrice - currentPrice) / normalPrice * 10000) / 100;
    return WritePrice(normalPrice - currentPrice) + " (" +
           engine::WriteNumber(percent, "0.00", engine::Culture()) + "%)";
}

}  // namespace app
