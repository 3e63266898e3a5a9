// The base of panels about the floor or wall that people have tapped.
#pragma once

#include "app/editing/painting/wall_floor_material_controller.h"
#include "app/ui/panels/panel.h"

namespace app {

class SurfacePanel : public Panel {
public:
    bool IsAboutNothing() const override {
        return !WallFloorMaterialController::Instance()->IsTargetSelected();
    }
};

}  // namespace app
