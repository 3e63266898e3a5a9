#include "app/ui/covered.h"

#include "app/ui/loading.h"
#include "app/ui/pages/complete_panel_manager.h"
#include "app/ui/popups/popup_manager.h"

namespace app {

bool IsEditorCovered() {
    const bool isBehindPage =
        CompletePanelManager::Exists() && CompletePanelManager::Instance()->GetCurrentPanel();
    return isBehindPage || PopupManager::isAnyPopupOpened || Loading::isCovering;
}

}  // namespace app
