// What the bars around the home are told: top bar, side bar, menu, the number at the cart.
#pragma once

#include "app/core/hub_event.h"
#include "app/ui/events/button_panel_type.h"
#include "app/ui/events/hamburger_item_action.h"
#include "app/ui/events/top_button_action.h"

namespace app {

namespace UIEvents {

HUB_EVENT_NAMED(OnTopPanelButton, Trigger_OnTopPanelButtonClick, (TopButtonAction action));
HUB_EVENT(HamburgerButtonClick, (HamburgerItemAction action));
HUB_EVENT_NAMED(OnPanelBarToggleClick, Trigger_OnPanelBarToggleClick,
                (ButtonPanelType buttonPanelType, bool isOn));
HUB_EVENT(SetOffBarToggle, ());                                      // no button of the side bar looks active
HUB_EVENT(SetCorrectSideButton, (ButtonPanelType buttonPanelType));  // this one does
HUB_EVENT(SetPanelBarButtonInteractable, (bool isInteractable));
HUB_EVENT(ShowHidePanelBar, (bool isVisible));
HUB_EVENT(ShowHideTopButtonPanel, (bool isVisible));  // the buttons of the top bar
HUB_EVENT(ShowHideTopPanel, (bool isVisible));        // the whole top bar
HUB_EVENT(UpdateBuyCartIconNumber, ());               // count the objects for sale again
HUB_EVENT(UpdateBuyCartIconToNumber, (int num));
HUB_EVENT(TakeScreenshot, ());  // and share it
HUB_EVENT(CameraShutter, ());   // the flash of a screenshot
HUB_EVENT_NAMED(OnShareButtonClicked, Trigger_ShareButtonCLicked, ());

}  // namespace UIEvents

}  // namespace app
