// The baseboards or the ceiling cornices of a wall, or of its whole room: their profile and material.
#pragma once

#include "app/browser/materials/option_row.h"
#include "app/browser/materials/surface_panel.h"
#include "app/home/moldings/wall_moldings.h"

namespace app {

class PanelMolding final : public SurfacePanel {
private:
    void Populate(const Options& args) override;
    void AddMaterials(engine::SceneObject& section);
    void ShowCurrent();

    MoldingKind kind = MoldingKind::Baseboard;
    engine::Ref<OptionRow> profiles;
    engine::Ref<engine::Button> automatic;
};

}  // namespace app
