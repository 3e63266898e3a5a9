// What an edition's budgets say besides products and prices.
#pragma once

#include <string>
#include <vector>

namespace app {

struct ApplicationStyle;

struct BudgetConditions {
    std::string initialText;                   // to the customer
    std::vector<std::string> footerCondition;  // on every page
    std::string footerText;                    // below them

    static BudgetConditions Of(const ApplicationStyle& style, bool isMurvale);
};

}  // namespace app
