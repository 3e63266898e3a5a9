/*
 * Offers one paint in its colours, textures and finishes and puts it on the controller's target.
 * The handlers write into paintOptions and hand it over whole, so a colour takes the chosen finish
 * along and a finish the chosen colour. Configure goes the other way: if the target wears this
 * paint, it reads the options from the target's material, then marks the matching choices. It runs
 * once at the end of Populate and again after each edit that JobManager reports.
 */
#include "app/browser/materials/panel_paint.h"

#include "app/browser/materials/apply_all_material_toggle.h"
#include "app/browser/materials/surface_names.h"
#include "app/catalogue/color_name.h"
#include "app/catalogue/data_provider.h"
#include "app/commands/job_manager.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/texts/lower_case.h"
#include "app/core/texts/trimmed.h"
#include "app/editing/painting/wall_floor_material_controller.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/panels/component_header.h"

namespace app {

using namespace engine::build;
using engine::Theme;

// The value is a strength of relief in TEXTURES and a roughness in FINISHES.
struct Finish {
    const char *key, *name;
    float value;
};
static constexpr std::array<Finish, 2> TEXTURES = {{{"MAT_21", "Lisa", 0}, {"MAT_22", "Rugosa", 1}}};
static constexpr std::array<Finish, 3> FINISHES = {
    {{"MAT_24", "Mate", 0.9f}, {"MAT_25", "Satinado", 0.5f}, {"MAT_26", "Brillo", 0.15f}}};

template <size_t N>
static std::vector<std::string> NamesOf(const std::array<Finish, N>& choices) {
    std::vector<std::string> names;
    for (const Finish& one : choices) names.push_back(Localized(one.key, one.name));
    return names;
}

// The nearest one: paints of other makers may have values of their own.
template <size_t N>
static int IndexOf(const std::array<Finish, N>& choices, float value) {
    const auto isNearer = [value](const Finish& one, const Finish& other) {
        return std::abs(one.value - value) < std::abs(other.value - value);
    };
    // For a roughness of 0.6 the distances to the finishes are 0.3, 0.1 and 0.45, so the result is
    // 1. On a tie the earlier choice wins: a relief of 0.5 counts as smooth.
    return static_cast<int>(std::min_element(choices.begin(), choices.end(), isNearer) - choices.begin());
}

void PanelPaint::Populate(const Options& args) {
    const auto& paints = *DataProvider::Instance().allPaintMaterialsData;
    paintOptions.materialJson = paints.Find(OptionAt<std::string>(args, 0));
    // The menu names one of the demo's. Other catalogues have their own.
    if (!paintOptions.materialJson && !paints.materialsInfo.empty())
        paintOptions.materialJson = paints.materialsInfo.front();
    Add<ComponentHeader>(Localized("MAT_19", "Pintura"), &UIEvents::Trigger_OpenPreviousInternalPanel);
    // Everything below reads the paint, IsOnTarget included, so without one the panel keeps just
    // its header and listens to no edits.
    if (!paintOptions.materialJson) return;
    Piece content = AddContent().Gap(14);
    Piece search = Field(content, Localized("MAT_27", "Buscar color"), engine::FieldKind::Search);
    search.FillWidth().Get<engine::InputField>().onChange.Add(this, &PanelPaint::Search);
    auto way = WayTo(WallFloorMaterialController::Instance()->GetTarget());
    way.push_back(paintOptions.materialJson->GetMaterialNameLanguage());
    AddWayBack(content, way);
    AddFinishes(content);
    AddApplyAllMaterialToggle(content);
    AddColors(content);

    JobManager::Instance()->onEdited.Add(this, &PanelPaint::Configure);
    // A starting value for surfaces that do not wear this paint; for those that do, Configure
    // replaces it at once.
    paintOptions.roughness = FINISHES[0].value;
    Configure();
}

void PanelPaint::AddFinishes(engine::SceneObject& content) {
    Piece texture = AddSection(content, Localized("MAT_20", "Textura"));
    textures = OptionRow::Make(texture, NamesOf(TEXTURES));
    textures->onChoose.Add(this, [this](int i) {
        paintOptions.normal = TEXTURES[static_cast<size_t>(i)].value;
        // Has to follow the relief: ShowOptions takes a set hasAlbedo as rough, whatever the
        // relief says.
        paintOptions.hasAlbedo = paintOptions.normal > 0;
        ApplyFinish();
    });
    Piece finish = AddSection(content, Localized("MAT_23", "Acabado"));
    finishes = OptionRow::Make(finish, NamesOf(FINISHES));
    finishes->onChoose.Add(this, [this](int i) {
        paintOptions.roughness = FINISHES[static_cast<size_t>(i)].value;
        ApplyFinish();
    });
}

void PanelPaint::AddColors(engine::SceneObject& content) {
    Piece grid = Grid(content, 4).Gap({8, 10});
    engine::ControlLook look = Theme::Current().Tile();
    look.box.outline = 2;
    for (const ColorsJson& one : paintOptions.materialJson->low->colors) {
        const auto color = engine::Color::FromHex(one.color);
        // A colour that cannot be read gets no tile, so positions in colors may differ from those
        // in the catalogue.
        if (!color) continue;
        Piece column = Column(grid, "Colour").FillWidth().Gap(5);
        const std::string name = NameOf(one);
        Piece button = EmptyButton(column, look, "Colour").FillWidth().Height(60).Called(name);
        Element(button, "Swatch").Stretch(3).Box(*color, {6, 1, Theme::Current().line});
        Piece label = Text(column, name, engine::type::Caption).FillWidth().Align(engine::Align::Center);
        colors.push_back({*color, name, button, label});
        // The colour is captured by value, as the handler outlives the loop's variables.
        button.Get<engine::Button>().onClick.Add(this, [this, color = *color] {
            paintOptions.color = color;
            WallFloorMaterialController::Instance()->SetPaintMaterial(paintOptions);
        });
    }
    nothingFound = Text(content, Localized("MAT_06", "No hay materiales que mostrar."));
    nothingFound->SetActive(colors.empty());
}

bool PanelPaint::IsOnTarget() const {
    return WallFloorMaterialController::Instance()->GetCurrentMaterialId() == paintOptions.materialJson->_id;
}

void PanelPaint::Configure() {
    const bool isOnTarget = IsOnTarget();
    // If the target wears something else, the options keep what was last chosen here and no colour
    // is marked.
    if (isOnTarget)
        paintOptions.SetMaterial(*WallFloorMaterialController::Instance()->GetCurrentMaterialTarget());
    ShowOptions();
    for (const Tile& tile : colors) {
        // Compared as hex text, the form in which the catalogue gives its colours.
        const bool isCurrent = isOnTarget && tile.color.ToHex() == paintOptions.color.ToHex();
        tile.button->SetChosen(isCurrent);
        tile.label->SetColor(isCurrent ? Theme::Current().active : Theme::Current().ink);
    }
}

void PanelPaint::ShowOptions() {
    // Other programs store the grain's picture without its relief.
    textures->Show(paintOptions.hasAlbedo ? 1 : IndexOf(TEXTURES, paintOptions.normal));
    finishes->Show(IndexOf(FINISHES, paintOptions.roughness));
}

// A surface that wears the paint gets it anew; others when a colour is chosen.
void PanelPaint::ApplyFinish() const {
    if (IsOnTarget()) WallFloorMaterialController::Instance()->SetPaintMaterial(paintOptions);
}

void PanelPaint::Search(const std::string& text) {
    const std::string wanted = WithoutAccents(Trimmed(text));
    bool hasFound = false;
    for (const Tile& tile : colors) {
        // Both sides lose their accents, so either spelling finds the name. Empty text is found in
        // every name and brings all tiles back.
        const bool isFound = WithoutAccents(tile.name).find(wanted) != std::string::npos;
        // The parent is the column, so the label disappears together with its button.
        tile.button->Element().Parent()->Owner().SetActive(isFound);
        hasFound |= isFound;
    }
    nothingFound->SetActive(!hasFound);
}

}  // namespace app
