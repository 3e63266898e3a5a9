// What a floor or a wall can be made of, by categories and by name. Opened with its PaintedSurface.
#pragma once

#include "app/ui/panels/panel.h"

namespace app {

class PanelMaterials final : public Panel {
private:
    void Populate(const Options& args) override;
};

}  // namespace app
