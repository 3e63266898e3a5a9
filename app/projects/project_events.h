// Saving and listing projects.
#pragma once

#include <string>

#include "app/core/hub_event.h"
#include "app/projects/order_type.h"

namespace app {

struct SceneLowJSon;

namespace UIEvents {

HUB_EVENT(ProjectClosed, ());                             // the home is empty now
HUB_EVENT(ProjectOpened, (const SceneLowJSon& project));  // from the cloud
HUB_EVENT(ProjectStored, (const SceneLowJSon& project));
HUB_EVENT(SceneSaved, ());
HUB_EVENT(SceneErrorSaved, ());
HUB_EVENT(ShowOpenCodeError, (const std::string& error));  // below the field for a project's code
HUB_EVENT(RestartPopupProjectFilterPanel, ());
// Projects, or renders, are no longer sorted by this kind.
HUB_EVENT(DisableOrderByIcon, (OrderType orderType));
HUB_EVENT_NAMED(OnDisableOrder, Trigger_DisableOrderByIconRender, (OrderType orderType));

}  // namespace UIEvents

}  // namespace app
