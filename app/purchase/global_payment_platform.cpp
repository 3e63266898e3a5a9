/*
 * Runs one payment as a chain of promises: the provider's token, its page, the chosen method, the
 * transaction. A rejection or exception in one step skips the rest and ends in the same last
 * handler, which tells the caller whether it was paid. The platform counts as busy from the launch
 * until then.
 */
#include "app/purchase/global_payment_platform.h"

#include "app/core/settings/configuration_installer.h"
#include "engine/io/culture.h"
#include "engine/time/log.h"

namespace app {

using engine::Promise;

// Isn't called off when the token arrives in time, so it counts on a settled promise ignoring the
// late rejection.
static engine::Routine GiveUpLater(Promise<std::string> clientToken) {
    co_await engine::RealSeconds(GlobalPaymentPlatform::PATIENCE);
    clientToken.Reject("The payment provider doesn't answer");
}

void GlobalPaymentPlatform::IntegrateWith(std::shared_ptr<PaymentServiceProvider> provider) {
    _paymentServiceProvider = std::move(provider);
}

void GlobalPaymentPlatform::SetBusy(bool isPaying) {
    isBusy = isPaying;
    onBusyChanged.Raise();
}

void GlobalPaymentPlatform::LaunchPaymentOptionsView(Order order,
                                                     std::function<void(bool)> onPaymentCompleted) {
    SetBusy(true);
    PaymentSettings settings;
    ConfigurationInstaller::Instance().InstallSettings(settings);
    const bool hasProvider = settings.paymentServiceType != PaymentSettings::PaymentServiceType::None;
    const auto provider = hasProvider ? _paymentServiceProvider : nullptr;
    const Promise<std::string> clientToken;
    if (provider) provider->GetClientToken(settings.merchantAccountId).PassTo(clientToken);
    // Without a provider nothing else settles the promise, so the payment fails after PATIENCE, 10
    // seconds.
    engine::Routines::Start(GiveUpLater(clientToken), Id());

    const engine::Ref self(*this);
    const auto payment = std::make_shared<PaymentData>();
    clientToken
        .Then([self, provider, order, payment](const std::string& token) {
            if (token.empty()) throw std::runtime_error("The payment provider refuses");
            // Asked only now, so the amount is that of this moment, not of the click.
            const auto present = order();
            if (!present) throw std::runtime_error("Nobody wants to pay any more");
            *payment = *present;
            if (self) self->question.emplace();
            return provider->LaunchDropIn(engine::WriteNumber(payment->amount, "0.00", engine::INVARIANT),
                                          token);
        })
        .Then([provider] { return provider->SendPaymentMethod(); })
        .Then([provider, payment] { return provider->CreateTransaction(payment->elements); })
        .WhenSettled([self, onPaymentCompleted](const Promise<>& paid) {
            if (!self) return;
            const bool isPaid = paid.State() == engine::PromiseState::Resolved;
            if (!isPaid) engine::Log::Warning(paid.Reason());
            // Both come before the callback, which thus finds the platform idle.
            self->question.reset();
            self->SetBusy(false);
            onPaymentCompleted(isPaid);
        });
}

}  // namespace app
