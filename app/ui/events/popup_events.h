// What popups and the loading overlay are told, and what they answer.
#pragma once

#include <string>

#include "app/core/hub_event.h"
#include "app/core/options.h"
#include "app/ui/events/popup_type.h"

namespace app {

namespace UIEvents {

using Arguments = const Options&;

// Whoever opens a popup joins the answers just before and leaves them all at the first one: answers don't
// say which popup they belong to.
HUB_EVENT(PopupOpen,
          (PopupType type, const std::string& title, const std::string& message, Arguments extraOptions));
// Close the topmost popup; also tells its opener that it has closed.
HUB_EVENT(PopupKill, (PopupType type));
HUB_EVENT(PopupKillAll, ());
HUB_EVENT(ShowHidePopup, (bool isVisible));  // all that are open now; they stay open
// The loading overlay steps aside for the connection alert, and comes back after it.
HUB_EVENT_NAMED(OnConnectionPopupOpened, Trigger_ConnectionPopupOpen, ());
HUB_EVENT_NAMED(OnConnectionPopupClosed, Trigger_ConnectionPopupClose, ());
HUB_EVENT(PopupOK, ());      // answer: confirmed
HUB_EVENT(PopupCancel, ());  // answer: cancelled or closed
HUB_EVENT(PopupResponse,
          (const std::string& response, Arguments anotherOptions));  // answer: one text, or two
HUB_EVENT(PopupDobleResponse,
          (const std::string& response1, const std::string& response2, Arguments anotherOptions));
HUB_EVENT(ShowLoading, (int tasks, float opacity, bool lockMe));  // the overlay, for a number of tasks
HUB_EVENT(HideLoading, ());

}  // namespace UIEvents

}  // namespace app
