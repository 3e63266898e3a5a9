// What a closed panel remembers, for when it is built again.
#pragma once

#include <any>
#include <map>

#include "app/core/settings/panel_type.h"
#include "app/ui/events/component_type.h"

namespace app {

struct PanelStatus {
    PanelType type = PanelType::NONE;
    std::map<ComponentType, std::any> componentStatus;  // in each component's own form
};

}  // namespace app
