#include "app/net/connection_control_management.h"

#include "app/core/session.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/events/popup_events.h"

namespace app {

// Built-in texts, and the keys of those that replace them.
struct ConnectionControlManagement::Alert {
    const char *title, *titleId, *message, *messageId, *button, *buttonId;
};

void ConnectionControlManagement::RunEndpoint(Call call) {
    if (isPopupShowing) {
        EnqueuePendingCall(std::move(call));
    } else {
        requestQueue->Run(std::move(call.attempt));
    }
}

const ConnectionControlManagement::Alert& ConnectionControlManagement::AlertFor(int httpStatus) {
    static constexpr Alert NO_CONNECTION{
        "No Internet Connection",
        "POP_38",
        "Failed due to network error. Retry when you are connected to the internet",
        "POP_39",
        "Retry",
        "POP_40"};
    static constexpr Alert SLOW{"El servicio tarda demasiado",
                                "NET_01",
                                "Puede que tu conexión sea lenta o que el servicio esté muy ocupado. Si lo "
                                "vuelves a intentar, esperaremos más.",
                                "NET_02",
                                "Reintentar",
                                "POP_40"};
    static constexpr Alert BUSY{"El servicio está muy ocupado",
                                "NET_03",
                                "Tu conexión funciona: ahora mismo llegan demasiadas peticiones. Espera un "
                                "momento y vuelve a intentarlo.",
                                "NET_04",
                                "Reintentar",
                                "POP_40"};
    static constexpr Alert BROKEN{"El servicio ha fallado",
                                  "NET_05",
                                  "El fallo es nuestro, tu conexión funciona. Vuelve a intentarlo en unos "
                                  "minutos.",
                                  "NET_06",
                                  "Reintentar",
                                  "POP_40"};
    static constexpr Alert EXPIRED{
        "La sesión ha caducado",
        "POP_66",
        "Parece que llevas un buen rato ausente o has iniciado sesión desde otro dispositivo, la sesión ha "
        "caducado por seguridad. Por favor, vuelve a iniciar sesión.",
        "POP_67",
        "Iniciar sesión",
        "POP_53"};
    switch (httpStatus) {
        case 0:
            return NO_CONNECTION;
        case 401:
            return EXPIRED;
        case 408:
        case 504:
            return SLOW;
        case 429:
            return BUSY;
        default:
            return BROKEN;
    }
}

void ConnectionControlManagement::ShowConnectionErrorPopup(int httpStatus) {
    if (std::exchange(isPopupShowing, true)) return;
    const bool hasExpired = httpStatus == 401;
    const Alert& alert = AlertFor(httpStatus);
    AlertPopupLocalization texts(alert.title, alert.message, alert.button);
    texts.Localize(alert.titleId, alert.messageId, alert.buttonId);
    const std::string notNow = hasExpired ? "" : LocalizationHelper::TextOr("NET_07", "Ahora no");
    const AnswerTo onAnswer = [this, hasExpired](Answer answer, const std::string&) {
        hasExpired ? OnSignInPressed() : OnAnswered(answer);
    };
    UIEvents::Trigger_ConnectionPopupOpen();
    UIEvents::Trigger_PopupOpen(PopupType::CONNECTION_ALERT, texts.LocalizedTitle, texts.LocalizedMessage,
                                {texts.LocalizedBtnDescription, notNow, onAnswer});
}

void ConnectionControlManagement::OnAnswered(Answer answer) {
    UIEvents::Trigger_ConnectionPopupClose();
    isPopupShowing = false;
    for (Call& call : std::exchange(pending, {})) {
        answer == Answer::YES ? RunEndpoint(std::move(call)) : call.giveUp();
    }
}

// What was asked for by whom the server doesn't know any more is never sent. Whoever waits for it hears so
// first: what they may still want to say belongs below the sign-in.
void ConnectionControlManagement::OnSignInPressed() {
    Session::CleanCredential();
    isPopupShowing = false;
    for (const Call& call : std::exchange(pending, {})) call.giveUp();
    UIEvents::Trigger_PopupKillAll();
    UIEvents::Trigger_PopupOpen(PopupType::LOGIN, "", "", {LocalizationHelper::TextOr("LOG_12", "Entrar")});
}

}  // namespace app
