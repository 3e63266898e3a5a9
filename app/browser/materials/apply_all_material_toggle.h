// Whether the next choice is for this surface alone, or for all like it.
#pragma once

#include "app/ui/panels/panel_component.h"

namespace app {

class ApplyAllMaterialToggle final : public PanelComponent {
public:
    ApplyAllMaterialToggle() : PanelComponent(ComponentType::INFO_OPTIONS) {}

    void Build();
};

}  // namespace app
