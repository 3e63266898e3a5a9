// A line of a budget: a product, how many of it, and what one costs. Past purchases are stored as such lines.
#pragma once

#include <vector>

#include "engine/io/record.h"

namespace app {

struct BuyCart_UIElement;

struct BuyCartItemsToBudget {
    engine::OptionalText reference;
    int32_t quantity = 1;
    engine::OptionalText description;
    double unitPrice = 0;  // in euros; 0 while nobody has told it
    engine::OptionalText category = {}, brand = {};

    // What is included in the cart.
    static std::vector<BuyCartItemsToBudget> Convert_UIElements(
        const std::vector<BuyCart_UIElement>& elements);
    static double Total(const std::vector<BuyCartItemsToBudget>& lines);  // to the cent

    ZELMORA_RECORD(BuyCartItemsToBudget, reference, quantity, description, unitPrice, category, brand)
};

}  // namespace app
