// Tells people what has become of their payment, wherever they are by then.
#pragma once

#include <vector>

namespace app {

struct BuyCartItemsToBudget;

struct PaymentOutcome {
    static void TellSuccess(const std::vector<BuyCartItemsToBudget>& bought);
    static void TellFailure(bool hadBegun);
};

}  // namespace app
