#include "app/browser/component_molding_choice.h"

#include "app/commands/job_manager.h"
#include "app/commands/multiple_job_commands.h"
#include "app/commands/wall_molding_job_commands.h"
#include "app/core/texts/localization_helper.h"
#include "app/rooms/location_behaviour.h"
#include "app/rooms/wall_type_controller.h"
#include "app/scene/shell/wall_entity.h"
#include "app/ui/panels/panel.h"
#include "app/view/materials/material_events.h"

namespace app {

using namespace engine::build;

struct Profile {
    MoldingsId id;
    const char *key, *name;
};
static const std::vector<Profile>& ProfilesOf(MoldingKind kind) {
    static const std::vector<Profile> BASEBOARDS{{MoldingsId::none, "MAT_07", "Sin rodapié"},
                                                 {MoldingsId::baseboardBisel, "MAT_08", "Rodapié biselado"},
                                                 {MoldingsId::baseboardCurve, "MAT_09", "Rodapié curvo"},
                                                 {MoldingsId::baseboardClassic, "MAT_10", "Rodapié clásico"}};
    static const std::vector<Profile> CORNICES{
        {MoldingsId::none, "MAT_11", "Sin cornisa"},
        {MoldingsId::ceilingCorniceCurve, "MAT_12", "Cornisa curva"},
        {MoldingsId::ceilingCorniceClassic, "MAT_13", "Cornisa clásica"}};
    return kind == MoldingKind::Baseboard ? BASEBOARDS : CORNICES;
}

static bool CanHave(const WallEntity& wall, MoldingKind kind) {
    return kind == MoldingKind::Baseboard || WallTypeController::HasWallTypeCeilingMoldings(wall);
}

void ComponentMoldingChoice::Build(const PaintedSurface& face) {
    wall = face.GetWall();
    isFront = face.IsFrontFace();
    const float margin = Panel::MARGIN.GetSettingByCurrentPlatform();
    Piece row = Row(Owner(), "Mouldings").FillWidth().Gap(12).Padding({margin, 4});
    for (const MoldingKind kind : {MoldingKind::Baseboard, MoldingKind::CeilingCornice}) {
        if (CanHave(*wall, kind)) Offer(row, kind);
    }
    ShowCurrent();
    UIEvents::OnUpdatedWallMolding.Add(this, &ComponentMoldingChoice::ShowCurrent);
}

void ComponentMoldingChoice::Offer(engine::SceneObject& row, MoldingKind kind) {
    std::vector<std::string> names;
    for (const Profile& one : ProfilesOf(kind))
        names.push_back(LocalizationHelper::TextOr(one.key, one.name));
    const std::string caption = kind == MoldingKind::Baseboard
                                    ? LocalizationHelper::TextOr("MAT_14", "Rodapié")
                                    : LocalizationHelper::TextOr("MAT_15", "Cornisa");
    const engine::Ref<engine::Dropdown> list = Choice(row, caption, names).FillWidth();
    lists.emplace_back(kind, list);
    list->onChange.Add(this, [this, kind](int index) { Choose(kind, index); });
}

void ComponentMoldingChoice::ShowCurrent() {
    if (!wall) return;
    for (const auto& [kind, list] : lists) {
        const MoldingsId current = wall->GetWallMoldings()->GetMoldingData({kind, isFront}).moldingId;
        const auto& profiles = ProfilesOf(kind);
        for (size_t i = 0; i < profiles.size(); ++i) {
            if (profiles[i].id == current) list->SetValue(static_cast<int>(i));
        }
    }
}

void ComponentMoldingChoice::Choose(MoldingKind kind, int index) {
    if (!wall || !wall->IsActive()) return;
    const WallMoldings::Place place{kind, isFront};
    const MoldingsId id = ProfilesOf(kind).at(static_cast<size_t>(index)).id;
    // The list also changes when it only shows what is there.
    if (wall->GetWallMoldings()->GetMoldingData(place).moldingId == id) return;
    std::vector<JobCommand> edits;
    for (const auto& one : wall->GetLocationBehaviour()->GetWallList()) {
        if (!CanHave(*one, kind)) continue;
        if (id == MoldingsId::none) {
            edits.push_back(std::make_shared<WallMoldingRemoveJobCommand>(*one, place));
        } else {
            edits.push_back(std::make_shared<WallMoldingMoldingIdJobCommand>(*one, place, id));
        }
    }
    JobManager::Instance()->AddJob(std::make_shared<MultipleJobCommandsInOneJobCommand>(std::move(edits)));
}

}  // namespace app
