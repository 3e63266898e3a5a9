// What a floor or a wall can be made of, by categories and by name. Opened with its PaintedSurface.
#pragma once

#include "app/browser/materials/surface_panel.h"
#include "app/home/rooms/wall_type.h"
#include "app/home/shell/painted_surface.h"

namespace app {

class PanelMaterials final : public SurfacePanel {
public:
    void OnFrame() override;

private:
    void Populate(const Options& args) override;
    void AddWallTypes();

    PaintedSurface surface;
    WallType shownType = WallType::Default;  // of a wall
};

}  // namespace app
