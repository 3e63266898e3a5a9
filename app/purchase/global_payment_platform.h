// Leads a payment through the provider that the shop has connected.
#pragma once

#include <functional>
#include <memory>

#include "app/core/service.h"
#include "app/purchase/payment_service_provider.h"
#include "engine/object/component.h"

namespace app {

class GlobalPaymentPlatform : public Service<GlobalPaymentPlatform> {
public:
    static constexpr double PATIENCE = 10;  // seconds for the provider's first answer, as for any service

    void IntegrateWith(std::shared_ptr<PaymentServiceProvider> provider);
    // Tells whether it was paid. Without a provider nobody answers, and it wasn't. Nothing begins any more
    // once the payer is out of sight.
    void LaunchPaymentOptionsView(const engine::Component& payer, const PaymentData& payment,
                                  std::function<void(bool isPaid)> onPaymentCompleted);

private:
    std::shared_ptr<PaymentServiceProvider> _paymentServiceProvider;
};

}  // namespace app
