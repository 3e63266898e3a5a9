// The baseboards or the ceiling cornices of a wall, or of its whole room: their profile and material.
#pragma once

#include "app/browser/materials/option_row.h"
#include "app/home/moldings/wall_moldings.h"
#include "app/ui/panels/panel.h"

namespace app {

class PanelMolding final : public Panel {
private:
    void Populate(const Options& args) override;
    void AddMaterials(engine::SceneObject& section);
    void ShowCurrent();

    MoldingKind kind = MoldingKind::Baseboard;
    engine::Ref<OptionRow> profiles;
    engine::Ref<engine::Button> automatic;
};

}  // namespace app
