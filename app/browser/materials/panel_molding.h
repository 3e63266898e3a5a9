// The baseboards or the ceiling cornices of a wall, or of its whole room: their profile and material.
#pragma once

#include "app/browser/materials/material_tile.h"
#include "app/browser/materials/option_row.h"
#include "app/browser/materials/surface_panel.h"
#include "app/home/moldings/wall_moldings.h"

namespace app {

class PanelMolding final : public SurfacePanel {
private:
    void Populate(const Options& args) override;
    void AddMaterials(engine::SceneObject& section);
    void AddBaseboards(engine::SceneObject& section);
    void AddFamilies(engine::SceneObject& section);
    void Search(const std::string& text);
    void ShowBaseboards();
    void ShowCurrent();

    MoldingKind kind = MoldingKind::Baseboard;
    engine::Ref<OptionRow> profiles;
    engine::Ref<engine::Button> automatic;

    engine::Ref<engine::InputField> search;
    std::vector<engine::Ref<Material_UIElement>> baseboards;  // a tile for each that may be found
    engine::Ref<engine::SceneObject> nothingFound;
    engine::Ref<OptionRow> families;  // when there are several
};

}  // namespace app
