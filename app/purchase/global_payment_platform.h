// Leads a payment through the provider that the shop has connected.
#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "app/core/service.h"
#include "app/purchase/payment_service_provider.h"
#include "engine/time/event.h"
#include "engine/visit.h"

namespace app {

class GlobalPaymentPlatform : public Service<GlobalPaymentPlatform> {
public:
    static constexpr double PATIENCE = 10;  // seconds for the provider's first answer, as for any service

    engine::Event<> onBusyChanged;

    // Is asked only where the settings say that the shop has one.
    void IntegrateWith(std::shared_ptr<PaymentServiceProvider> provider);
    // With a payment that hasn't ended, also after people have left its page: nobody pays twice.
    bool IsBusy() const { return isBusy; }
    // What is to be paid at the moment; nothing when nobody wants to pay any more.
    using Order = std::function<std::optional<PaymentData>()>;
    // Tells whether it was paid. Without a provider nobody answers, and it wasn't. The order is asked for
    // once the provider is ready.
    void LaunchPaymentOptionsView(Order order, std::function<void(bool isPaid)> onPaymentCompleted);

private:
    void SetBusy(bool isPaying);

    std::shared_ptr<PaymentServiceProvider> _paymentServiceProvider;
    bool isBusy = false;
    std::optional<engine::LeavingQuestion> question;  // a closed page can't tell whether it was paid
};

}  // namespace app
