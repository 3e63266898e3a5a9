#include "app/browser/materials/apply_all_material_toggle.h"

#include "app/core/texts/localization_helper.h"
#include "app/ui/panels/panel.h"
#include "app/view/materials/wall_floor_material_controller.h"

namespace app {

using namespace engine::build;

void ApplyAllMaterialToggle::Build() {
    const auto controller = WallFloorMaterialController::Instance();
    Piece place = Row(Owner()).FillWidth().Padding({Panel::MARGIN.GetSettingByCurrentPlatform(), 0});
    Piece all = Switch(place, controller->GetTarget().IsFloor()
                                  ? LocalizationHelper::TextOr("MAT_04", "Aplicar a todas las habitaciones")
                                  : LocalizationHelper::TextOr("MAT_05", "Aplicar a toda la habitación"));
    Piece(all.FillWidth().Get<engine::Label>().Owner()).FillWidth();
    auto& toggle = all.Get<engine::Toggle>();
    toggle.SetOn(controller->IsAllMaterial());
    toggle.onChange.Add(this, [controller](bool isOn) { controller->ApplyAllMaterial(isOn); });
}

}  // namespace app
