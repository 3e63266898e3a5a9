// How panels are opened, closed and asked about.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "app/core/hub_event.h"
#include "app/core/options.h"
#include "app/core/settings/panel_container.h"
#include "app/core/settings/panel_type.h"
#include "app/ui/events/component_type.h"
#include "app/ui/events/extra_panel_type.h"

namespace app {

struct PanelStatus;

namespace UIEvents {

using Arguments = const Options&;

// What a container shows has changed; NONE: it is closed. Bars mark their buttons by it.
HUB_EVENT(PanelShown, (PanelContainer containerType, PanelType type));
// A panel replaces all that its container shows; an internal one lies on top until it is left again.
HUB_EVENT(OpenPanel, (PanelContainer containerType, PanelType type, Arguments args));
HUB_EVENT(OpenInternalPanel, (PanelContainer containerType, PanelType type, Arguments args));
HUB_EVENT(OpenPreviousPanel, (PanelContainer containerType, Arguments args));
HUB_EVENT(OpenPreviousInternalPanel, (PanelContainer containerType, Arguments args));  // one level back
HUB_EVENT(OpenPreviousInternalPanelLevel, (PanelContainer containerType, int level, Arguments args));
HUB_EVENT(KillPanel, (PanelType type, bool keepStatus));  // close the open panel if it is of that kind
HUB_EVENT(KillAnyOpenPanel, ());
HUB_EVENT(KillSideAnyOpenPanel, ());  // leaves the cart and the menu open
HUB_EVENT(AnimOpenPanel, (PanelContainer containerType));
HUB_EVENT(AnimClosePanel, (PanelContainer containerType));
HUB_EVENT(GetCurrentPanel, ());  // question to the side container, answered by:
HUB_EVENT(CurrentPanelResponse, (PanelType currentPanel));
// What to restore; none forgets it.
HUB_EVENT(SetPanelStatus, (const std::shared_ptr<PanelStatus>& status));
HUB_EVENT(RemoveStatus, ());
HUB_EVENT(ResetUI, ());  // every container as it was at the start
HUB_EVENT(ShowComponent, (ComponentType type));
HUB_EVENT(HideComponent, (ComponentType type));
HUB_EVENT(ShowExtraPanel, (ExtraPanelType type));
HUB_EVENT(ShowHideSidePanel, (bool isVisible));
HUB_EVENT(ShowHideSideTopPanel, (bool isVisible));
HUB_EVENT(ChangeHeaderTitle, (const std::string& title));
HUB_EVENT(HeaderBackButtonAddLevel,
          (const std::function<void()>& backButtonAction, const std::string& title));
HUB_EVENT(HeaderBackButtonReturnBeforeLevel, ());  // runs the latest back action and restores the title

}  // namespace UIEvents

}  // namespace app
