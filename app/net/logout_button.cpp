/*
 * Closes the project selector, then triggers the Exit action of the hamburger menu.
 */
#include "app/net/logout_button.h"

#include "app/core/ui_events.h"

namespace app {

void LogoutButton::OnLogout() {
    UIEvents::Trigger_PopupKill(PopupType::PROJECT_SELECTOR);
    UIEvents::Trigger_HamburgerButtonClick(HamburgerItemAction::Exit);
}

}  // namespace app
