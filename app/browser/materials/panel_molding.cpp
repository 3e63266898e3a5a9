/*
 * Lets people choose the profile and material of the mouldings on a wall. Populate turns the
 * controller's target from the wall into one of its mouldings, and the handlers then change that
 * target through the controller. What is chosen is read back from the wall's moulding data by
 * ShowCurrent, at the start and after each OnUpdatedWallMolding. Baseboards also get a grid of
 * materials: Search and the families set the filter in DataProvider, and ShowBaseboards copies its
 * result into tiles that are built once and reused.
 */
#include "app/browser/materials/panel_molding.h"

#include "app/browser/materials/apply_all_material_toggle.h"
#include "app/browser/materials/surface_names.h"
#include "app/catalogue/categories.h"
#include "app/catalogue/data_provider.h"
#include "app/core/texts/trimmed.h"
#include "app/editing/painting/wall_floor_material_controller.h"
#include "app/home/records/molding_data.h"
#include "app/home/shell/wall_entity.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/panels/component_header.h"
#include "app/view/material_events.h"

namespace app {

using namespace engine::build;
using engine::Theme;

struct Profile {
    MoldingsId id;
    const char *key, *name;
};
// The position in these lists is also the index in the row of options, both when a profile is
// chosen and when the current one is shown. Reordering a list therefore reorders the options, and
// nothing else needs to change.
static const std::vector<Profile>& ProfilesOf(MoldingKind kind) {
    static const std::vector<Profile> BASEBOARDS{{MoldingsId::none, "MAT_07", "Ninguno"},
                                                 {MoldingsId::baseboardBisel, "MAT_08", "Biselado"},
                                                 {MoldingsId::baseboardCurve, "MAT_09", "Curvo"},
                                                 {MoldingsId::baseboardClassic, "MAT_10", "Clásico"}};
    static const std::vector<Profile> CORNICES{{MoldingsId::none, "MAT_11", "Ninguna"},
                                               {MoldingsId::ceilingCorniceCurve, "MAT_12", "Curva"},
                                               {MoldingsId::ceilingCorniceClassic, "MAT_13", "Clásica"}};
    return kind == MoldingKind::Baseboard ? BASEBOARDS : CORNICES;
}

// Needs a target that is a moulding on an existing wall, since wall and moulding are dereferenced
// unchecked. ShowCurrent asks IsThere first.
static const MoldingData& Current() {
    const PaintedSurface& target = WallFloorMaterialController::Instance()->GetTarget();
    return target.GetWall()->GetWallMoldings()->GetMoldingData(*target.GetMolding());
}

void PanelMolding::Populate(const Options&) {
    kind = panelType == PanelType::BASEBOARD_WALL ? MoldingKind::Baseboard : MoldingKind::CeilingCornice;
    const auto controller = WallFloorMaterialController::Instance();
    const PaintedSurface face = controller->GetTarget();  // or another moulding on it
    // Keeps the wall and the side but sets the kind of this panel. The true switches on the
    // setting for all walls from the start, unlike the wall's own panel, which at most keeps it.
    // The header and the crumbs below read the new target, so this comes before them.
    controller->SetTarget(PaintedSurface::MoldingOf(*face.GetWall(), {kind, face.IsFrontFace()}), true);
    Add<ComponentHeader>(NameOf(controller->GetTarget()), &UIEvents::Trigger_OpenPreviousInternalPanel);

    Piece content = AddContent();
    AddWayBack(content, WayTo(controller->GetTarget()));
    AddApplyAllMaterialToggle(content);
    std::vector<std::string> names;
    for (const Profile& one : ProfilesOf(kind)) names.push_back(Localized(one.key, one.name));
    profiles = OptionRow::Make(AddSection(content, Localized("MAT_28", "Perfil")), names);
    profiles->onChoose.Add(this, [this, controller](int index) {
        controller->ChangeSelectedMolding(ProfilesOf(kind)[static_cast<size_t>(index)].id);
    });
    AddMaterials(AddSection(content, Localized("MAT_29", "Material")));
    // Needs both profiles and automatic, so it comes after they are made.
    ShowCurrent();
    UIEvents::OnUpdatedWallMolding.Add(this, &PanelMolding::ShowCurrent);
}

static Piece MaterialButton(engine::SceneObject& row, const char* icon, const std::string& name) {
    Piece button = EmptyButton(row, Theme::Current().Option(), name).FillWidth().Height(44);
    button.InRow().Gap(8).Align(engine::Align::Center);
    Symbol(button, icon, 18);
    Text(button, name, {13, 17, 700});
    return button;
}

void PanelMolding::AddMaterials(engine::SceneObject& section) {
    const auto controller = WallFloorMaterialController::Instance();
    Piece row = Row(section).FillWidth().Gap(8);
    automatic = MaterialButton(row, "magic-wand",
                               kind == MoldingKind::Baseboard ? Localized("MAT_30", "Según el suelo")
                                                              : Localized("MAT_31", "Como el techo"));
    automatic->onClick.Add(this, [controller] { controller->SetAutomaticMaterial(); });
    const auto& paints = DataProvider::Instance().allPaintMaterialsData->materialsInfo;
    if (!paints.empty()) {
        Piece paint = MaterialButton(row, "paint-roller", Localized("MAT_19", "Pintura"));
        // The lambda holds its own copy of the id, so it does not depend on the list of paints
        // staying as it is.
        paint.Get<engine::Button>().onClick.Add(this, [id = std::string(paints.front()->_id)] {
            UIEvents::Trigger_OpenInternalPanel(PanelContainer::SIDE, PanelType::MATERIAL_PAINT, {id});
        });
    }
    if (kind == MoldingKind::Baseboard) AddBaseboards(section);  // there are no others for cornices
}

void PanelMolding::AddBaseboards(engine::SceneObject& section) {
    search = Field(section, Localized("MAT_03", "Buscar materiales"), engine::FieldKind::Search).FillWidth();
    search->onChange.Add(this, &PanelMolding::Search);
    AddFamilies(section);
    Piece grid = Grid(section, 2).Gap(12);
    // One tile for each baseboard in the whole catalogue, so any filtered list finds enough of
    // them.
    for (size_t i = 0; i < DataProvider::Instance().allWallBaseboardData->materialsInfo.size(); ++i)
        baseboards.push_back(Material_UIElement::Build(Column(grid, "Place").FillWidth().Height(132)));
    nothingFound = Text(section, Localized("MAT_06", "No hay materiales que mostrar."));
    // Drops whatever filter DataProvider still has and fills the tiles. It uses nothingFound and
    // families, so it comes last.
    Search("");
}

void PanelMolding::AddFamilies(engine::SceneObject& section) {
    std::vector<std::string> names, actions;
    for (const CategoryItemData& item : CategoriesOf(PanelType::BASEBOARD_WALL)->items) {
        // Skipped families get neither name nor action, which keeps both lists in step: option i
        // belongs to actions[i].
        if (!HasContents(item, ObjectType::WALL_BASEBOARD).Get()) continue;
        names.push_back(Localized(item.locationKey, item.label));
        actions.push_back(item.action);
    }
    constexpr size_t ALL_AND_ONE = 2;
    // With two names, one for all and one family, there would be nothing to choose between; a row
    // appears from three on. Otherwise families stays unset, which Search has to allow for.
    if (names.size() <= ALL_AND_ONE) return;
    families = OptionRow::Make(section, names);
    families->onChoose.Add(this, [this, actions](int index) {
        // Clearing the text runs Search, which resets the filter and marks option 0. The chosen
        // family must therefore be marked and filtered afterwards, or the reset would undo both.
        search->SetText("");  // which shows all families
        families->Show(index);
        DataProvider::Instance().FilterWallBaseboard(WordsOf(actions[static_cast<size_t>(index)]),
                                                     ObjectType::WALL_BASEBOARD);
        ShowBaseboards();
    });
}

void PanelMolding::Search(const std::string& text) {
    const std::string wanted = Trimmed(text);
    DataProvider& catalogue = DataProvider::Instance();
    if (wanted.empty()) {
        catalogue.FilterWallBaseboard({}, ObjectType::WALL_BASEBOARD);
    } else {
        catalogue.FilterWallBaseboardBySearch(wanted, ObjectType::WALL_BASEBOARD);
    }
    // Without text the first option is marked, as everything is shown; a search by text marks no
    // family.
    if (families) families->Show(wanted.empty() ? 0 : -1);
    ShowBaseboards();
}

void PanelMolding::ShowBaseboards() {
    const auto& found = DataProvider::Instance().currentWallBaseboardData->materialsInfo;
    for (size_t i = 0; i < baseboards.size(); ++i) {
        const bool isThere = i < found.size();
        // Hides the whole place in the grid, not just the tile in it. With 10 tiles and 3 found,
        // tiles 0 to 2 get materials and 3 to 9 are hidden.
        baseboards[i]->Owner().Parent()->SetActive(isThere);
        if (isThere) baseboards[i]->SetMaterial(found[i]);
    }
    nothingFound->SetActive(found.empty());
}

void PanelMolding::ShowCurrent() {
    if (!WallFloorMaterialController::Instance()->GetTarget().IsThere()) return;
    const MoldingData& current = Current();
    const auto& all = ProfilesOf(kind);
    const auto profile =
        std::find_if(all.begin(), all.end(), [&](const Profile& one) { return one.id == current.moldingId; });
    // A profile that is not in the list gives the list's size, such as 4 for baseboards. No option
    // has that index, so none is marked.
    profiles->Show(static_cast<int>(profile - all.begin()));
    automatic->SetChosen(current.automaticMaterial && current.moldingId != MoldingsId::none);
}

}  // namespace app
