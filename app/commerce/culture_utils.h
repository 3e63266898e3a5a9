// Money: how it adds up, the tax in it, and how savings are written.
#pragma once

#include <cmath>
#include <cstdint>
#include <string>

namespace app {

struct CultureUtils {
    static constexpr double ivaPercent = 21;

    // The part of a shown price that is tax, in whole cents.
    static double CalculateVAT(double price);
    // "12,50€ (12,50%)"; empty when nothing is saved.
    static std::string WriteSaving(double normalPrice, double currentPrice);
};

// Adds up whole cents, so that hundreds of lines come out right to the last one.
class MoneySum {
public:
    void Add(double unitPrice, int quantity) { cents += std::llround(unitPrice * 100) * quantity; }
    double Euros() const { return static_cast<double>(cents) / 100; }

private:
    int64_t cents = 0;
};

}  // namespace app
