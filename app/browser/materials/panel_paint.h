// A paint in its colours and finishes, for whatever the panel before it was about. Opened with the paint's
// id.
#pragma once

#include "app/browser/materials/option_row.h"
#include "app/browser/materials/surface_panel.h"
#include "app/editing/painting/paint_options.h"

namespace app {

class PanelPaint final : public SurfacePanel {
private:
    void Populate(const Options& args) override;
    void AddFinishes(engine::SceneObject& content);
    void AddColors(engine::SceneObject& content);

    bool IsOnTarget() const;  // the surface wears this paint
    void Configure();         // shows what the surface wears
    void ShowOptions();
    void ApplyFinish() const;
    void Search(const std::string& text);

    PaintOptions paintOptions;
    engine::Ref<OptionRow> textures, finishes;
    struct Tile {
        engine::Color color;
        std::string name;
        engine::Ref<engine::Button> button;
        engine::Ref<engine::Label> label;
    };
    std::vector<Tile> colors;
    engine::Ref<engine::SceneObject> nothingFound;
};

}  // namespace app
