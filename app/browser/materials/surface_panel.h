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

protected:
    // Of a panel that was opened from that of the floor or wall, or from one that was.
    static void AddWayBack(engine::SceneObject& place, const std::vector<std::string>& way);
};

}  // namespace app
