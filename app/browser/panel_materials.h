// What a floor or a wall is made of. Opened with its PaintedSurface.
#pragma once

#include "app/ui/panels/panel.h"

namespace app {

class PanelMaterials final : public Panel {
private:
    void Populate(const Options& args) override;
};

}  // namespace app
