// The panel that comes in over the side bar, and what the menu in it does.
#pragma once

#include <functional>

#include "app/frame/panels/panels_manager.h"
#include "app/ui/events/hamburger_item_action.h"

namespace app {

enum class ActionType;

class TopPanelManager final : public PanelsManager {
public:
    TopPanelManager() : PanelsManager(PanelContainer::TOP) {}

    void OnCreated() override;

private:
    engine::build::Piece MakeFrame() override;
    void FitFrame(PanelType type) override;

    void OnHamburgerButtonClick(HamburgerItemAction action);
    // Goes on to the next project or out, once what has changed is saved, or is to be lost.
    void Leave(ActionType next);
    void ShareButton();
    void SignOut();
    void ShowProfile();
    void ShowHelp();
    void ShowUpload();
    void ChangeLanguage();

    engine::Ref<engine::RectTransform> ground;
};

}  // namespace app
