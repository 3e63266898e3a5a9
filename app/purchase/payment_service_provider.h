// The port to whoever takes card payments. A shop derives its provider from this and hands it to
// GlobalPaymentPlatform::IntegrateWith(). Cards are entered on the provider's own page: their data never come
// here.
#pragma once

#include <string>
#include <vector>

#include "app/commerce/buy_cart_items_to_budget.h"
#include "engine/time/promise.h"

namespace app {

struct PaymentData {
    double amount = 0;  // in euros, with taxes
    std::vector<BuyCartItemsToBudget> elements;
};

// Each step may take its time. A rejected one ends the payment, and then nothing has been charged.
class PaymentServiceProvider {
public:
    virtual ~PaymentServiceProvider() = default;

    // For the shop's account, as its settings name it. An empty one: no payment is possible now.
    virtual engine::Promise<std::string> GetClientToken(const std::string& merchantAccountId) = 0;
    // Resolves when people have chosen how to pay. The amount reads "160.00".
    virtual engine::Promise<> LaunchDropIn(const std::string& amount, const std::string& clientToken) = 0;
    virtual engine::Promise<> SendPaymentMethod() = 0;
    // Resolves when it is paid. An answer that got lost is no refusal: the provider then asks its service
    // what has become of the payment until it knows. People who read that nothing was charged pay once more.
    virtual engine::Promise<> CreateTransaction(const std::vector<BuyCartItemsToBudget>& elements) = 0;
};

}  // namespace app
