#include "app/net/connection_control_management.h"

#include "app/core/texts/localization_helper.h"
#include "app/ui/popups/popup_events.h"

namespace app {

// Built-in texts, and the keys of those that replace them.
struct ConnectionControlManagement::Alert {
    const char *title, *titleId, *message, *messageId, *button, *buttonId;
};

void ConnectionControlManagement::RunEndpoint(Attempt attempt) {
    if (isPopupShowing) {
        EnqueuePendingCall(std::move(attempt));
    } else {
        requestQueue->Run(std::move(attempt));
    }
}

void ConnectionControlManagement::ShowConnectionErrorPopup(int httpStatus) {
    static constexpr Alert NO_CONNECTION{
        "No Internet Connection",
        "POP_38",
        "Failed due to network error. Retry when you are connected to the internet",
        "POP_39",
        "Retry",
        "POP_40"};
    static constexpr Alert EXPIRED{
        "La sesión ha caducado",
        "POP_66",
        "Parece que llevas un buen rato ausente o has iniciado sesión desde otro dispositivo, la sesión ha "
        "caducado por seguridad. Por favor, vuelve a iniciar sesión.",
        "POP_67",
        "Iniciar sesión",
        "POP_53"};

    if (std::exchange(isPopupShowing, true)) return;
    if (httpStatus == 401) {
        OpenConnectionAlert(EXPIRED, [this] { OnSignInPressed(); });
    } else {
        OpenConnectionAlert(NO_CONNECTION, {});
    }
}

void ConnectionControlManagement::OpenConnectionAlert(const Alert& alert,
                                                      const std::function<void()>& customAction) {
    AlertPopupLocalization texts(alert.title, alert.message, alert.button);
    texts.Localize(alert.titleId, alert.messageId, alert.buttonId);
    UIEvents::Trigger_ConnectionPopupOpen();
    UIEvents::OnPopupOK.Add(this, &ConnectionControlManagement::OnRetryPressed);
    UIEvents::Trigger_PopupOpen(PopupType::CONNECTION_ALERT, texts.LocalizedTitle, texts.LocalizedMessage,
                                {texts.LocalizedBtnDescription, customAction});
}

void ConnectionControlManagement::OnRetryPressed() {
    UIEvents::Trigger_ConnectionPopupClose();
    UIEvents::OnPopupOK.Remove(this, &ConnectionControlManagement::OnRetryPressed);
    UIEvents::Trigger_PopupKill(PopupType::CONNECTION_ALERT);
    isPopupShowing = false;
    for (auto waiting = std::exchange(pending, {}); !waiting.empty(); waiting.pop()) {
        RunEndpoint(std::move(waiting.front()));
    }
}

// What was asked for by whom the server doesn't know any more is never sent.
void ConnectionControlManagement::OnSignInPressed() {
    UIEvents::Trigger_PopupKill(PopupType::CONNECTION_ALERT);
    UIEvents::Trigger_PopupKillAll();
    isPopupShowing = false;
    ++expiredSignIns;
    pending = {};
    UIEvents::OnPopupOK.Remove(this, &ConnectionControlManagement::OnRetryPressed);
    UIEvents::Trigger_PopupOpen(PopupType::LOGIN, "", "", {LocalizationHelper::TextOr("LOG_12", "Entrar")});
}

}  // namespace app
