// What a closed panel remembers, for when it is built again.
#pragma once

#include <memory>
#include <vector>

#include "app/ui/panels/panel_type.h"

namespace app {

class ComponentStatus;

struct PanelStatus {
    PanelType type = PanelType::NONE;
    std::vector<std::shared_ptr<ComponentStatus>> componentStatus;
};

}  // namespace app
