/*
 * Pressing the button closes the project selector first, then triggers the menu's Exit action.
 */
#include "app/net/accounts/logout_button.h"

#include "app/ui/bars/bar_events.h"
#include "app/ui/popups/popup_events.h"

namespace app {

void LogoutButton::OnLogout() {
    UIEvents::Trigger_PopupKill(PopupType::PROJECT_SELECTOR);
    UIEvents::Trigger_HamburgerButtonClick(HamburgerItemAction::Exit);
}

}  // namespace app
