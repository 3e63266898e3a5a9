// Gives the user a budget as a PDF.
#pragma once

#include <string>
#include <vector>

#include "app/commerce/buy_cart_items_to_budget.h"

namespace app {

struct PDFBudgetManager {
    // Asks for a name first. Past purchases have no picture of the home.
    static void BeginPdfCreation(const std::vector<BuyCartItemsToBudget>& items, bool omitScreenshot);
};

}  // namespace app
