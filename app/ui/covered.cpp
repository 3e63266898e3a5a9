/*
 * Works out the answer anew at each call from the page manager, the popup manager and the loading
 * overlay.
 */
#include "app/ui/covered.h"

#include "app/ui/loading.h"
#include "app/ui/pages/complete_panel_manager.h"
#include "app/ui/popups/popup_manager.h"

namespace app {

bool IsBehindPage() {
    return CompletePanelManager::Exists() && CompletePanelManager::Instance()->GetCurrentPanel();
}

bool IsEditorCovered() {
    return IsBehindPage() || PopupManager::isAnyPopupOpened || Loading::isCovering;
}

}  // namespace app
