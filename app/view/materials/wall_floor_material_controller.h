// Turns a material that people choose for a floor or a wall into an edit that can be undone.
#pragma once

#include <memory>

#include "app/catalogue/catalogue_fwd.h"
#include "app/scene/shell/painted_surface.h"

namespace app {

class WallFloorMaterialController {
public:
    bool applyAll = false;  // to every floor of the home, or every wall of the room

    void SetTarget(const PaintedSurface& surface) { target = surface; }
    const PaintedSurface& GetTarget() const { return target; }
    std::string GetCurrentMaterialId() const;  // empty when the surface is gone

    // It may have to be fetched first: then the last choice counts, and none if the surface is gone.
    void SetMaterial(const std::shared_ptr<MaterialJson>& material);

private:
    PaintedSurface target;
    std::shared_ptr<int> choices = std::make_shared<int>();  // how many there have been
};

}  // namespace app
