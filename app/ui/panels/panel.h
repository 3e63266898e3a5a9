// What a container shows: the catalogue, the inspector and so on.
#pragma once

#include "app/ui/panels/panel_type.h"

namespace app {

class Panel {
public:
    PanelType panelType = PanelType::NONE;
};

}  // namespace app
