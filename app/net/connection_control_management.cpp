/*
 * Holds calls back while the connection popup is open and settles them when it is answered.
 * RunEndpoint passes an attempt to the request queue or, while isPopupShowing is set, puts the
 * call into pending. ShowConnectionErrorPopup sets that flag, and the answer ends in OnAnswered or
 * OnSignInPressed, which clear it and empty pending. The queue pointer starts as null, so
 * SetRequestQueue has to come before the first call that is let through.
 */
#include "app/net/connection_control_management.h"

#include "app/core/session.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/events/popup_events.h"

namespace app {

// Keys of texts, each before the built-in one.
struct ConnectionControlManagement::Alert {
    const char *titleId, *title, *messageId, *message, *buttonId, *button;
};

void ConnectionControlManagement::RunEndpoint(Call call) {
    if (isPopupShowing) {
        EnqueuePendingCall(std::move(call));
    } else {
        // Only the attempt goes on, and giveUp is dropped with the call. An attempt that fails
        // must therefore bring a whole new Call if it wants to wait for the popup.
        requestQueue->Run(std::move(call.attempt));
    }
}

// The alerts are static, so the reference that is answered stays valid after the return.
const ConnectionControlManagement::Alert& ConnectionControlManagement::AlertFor(int httpStatus) {
    static constexpr Alert NO_CONNECTION{"POP_38",
                                         "Sin conexión con el servicio",
                                         "POP_39",
                                         "No se llega al servicio. Comprueba tu conexión a internet; si "
                                         "funciona, el fallo es nuestro. Vuelve a intentarlo en un momento.",
                                         "POP_40",
                                         "Reintentar"};
    static constexpr Alert SLOW{"NET_01",
                                "El servicio tarda demasiado",
                                "NET_02",
                                "Puede que tu conexión sea lenta o que el servicio esté muy ocupado. Si lo "
                                "vuelves a intentar, esperaremos más.",
                                "POP_40",
                                "Reintentar"};
    static constexpr Alert BUSY{"NET_03",
                                "El servicio está muy ocupado",
                                "NET_04",
                                "Tu conexión funciona: ahora mismo llegan demasiadas peticiones. Espera un "
                                "momento y vuelve a intentarlo.",
                                "POP_40",
                                "Reintentar"};
    static constexpr Alert BROKEN{
        "NET_05", "El servicio ha fallado",
        "NET_06", "El fallo es nuestro, tu conexión funciona. Vuelve a intentarlo en unos minutos.",
        "POP_40", "Reintentar"};
    static constexpr Alert EXPIRED{"POP_66",
                                   "La sesión ha caducado",
                                   "POP_67",
                                   "Llevas un buen rato sin usar Zelmora o has iniciado sesión en otro "
                                   "dispositivo. Por seguridad, vuelve a iniciar sesión.",
                                   "POP_53",
                                   "Iniciar sesión"};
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
        // Whatever has no case of its own is told as a failure of the service, for example 500 or
        // 503.
        default:
            return BROKEN;
    }
}

void ConnectionControlManagement::ShowConnectionErrorPopup(int httpStatus) {
    // The first failure decides the text. When three calls fail together, one popup opens, and
    // those that are pending share its answer.
    if (std::exchange(isPopupShowing, true)) return;
    const bool hasExpired = httpStatus == 401;
    const Alert& alert = AlertFor(httpStatus);
    AlertPopupLocalization texts(alert.title, alert.message, alert.button);
    texts.Localize(alert.titleId, alert.messageId, alert.buttonId);
    // An expired sign-in leaves no choice: the second label is empty, and OnSignInPressed runs
    // whatever the answer is.
    const std::string notNow = hasExpired ? "" : Localized("NET_07", "Ahora no");
    const AnswerTo onAnswer = [this, hasExpired](Answer answer, const std::string&) {
        hasExpired ? OnSignInPressed() : OnAnswered(answer);
    };
    UIEvents::Trigger_ConnectionPopupOpen();
    UIEvents::Trigger_PopupOpen(PopupType::CONNECTION_ALERT, texts.LocalizedTitle, texts.LocalizedMessage,
                                {texts.LocalizedBtnDescription, notNow, onAnswer});
}

void ConnectionControlManagement::OnAnswered(Answer answer) {
    UIEvents::Trigger_ConnectionPopupClose();
    // Must come before the loop, since RunEndpoint would otherwise put the calls straight back
    // into pending.
    isPopupShowing = false;
    // The list is taken out first, so a call that is enqueued during the loop lands in the new,
    // empty one and doesn't disturb the iteration. If the popup opens again meanwhile, the
    // remaining calls of a YES wait there for the next answer.
    for (Call& call : std::exchange(pending, {})) {
        answer == Answer::YES ? RunEndpoint(std::move(call)) : call.giveUp();
    }
}

// What was asked for by whom the server doesn't know any more is never sent. Whoever waits for it hears so
// first: what they may still want to say belongs below the sign-in.
void ConnectionControlManagement::OnSignInPressed() {
    // Before the giveUp calls, so that whatever they run already finds the session cleaned.
    Session::CleanCredential();
    isPopupShowing = false;
    for (const Call& call : std::exchange(pending, {})) call.giveUp();
    // Before the sign-in opens, which would otherwise be closed along with the others.
    UIEvents::Trigger_PopupKillAll();
    UIEvents::Trigger_PopupOpen(PopupType::LOGIN, "", "", {Localized("LOG_12", "Entrar")});
}

}  // namespace app
