/*
 * Adds a switch that is worded for the floor or for walls and hands its changes to the material
 * controller. Target and state are read once, while it is built, so another target needs a new
 * switch.
 */
#include "app/browser/materials/apply_all_material_toggle.h"

#include "app/core/texts/localization_helper.h"
#include "app/editing/painting/wall_floor_material_controller.h"
#include "engine/ui/build.h"

namespace app {

using namespace engine::build;

void AddApplyAllMaterialToggle(engine::SceneObject& place) {
    const auto controller = WallFloorMaterialController::Instance();
    Piece all = Switch(place, controller->GetTarget().IsFloor()
                                  ? Localized("MAT_04", "Aplicar a todas las habitaciones")
                                  : Localized("MAT_05", "Aplicar a toda la habitación"));
    Piece(all.FillWidth().Get<engine::Label>().Owner()).FillWidth();
    auto& toggle = all.Get<engine::Toggle>();
    // Set before the listener is added, so that showing the present state doesn't count as a
    // choice.
    toggle.SetOn(controller->IsAllMaterial());
    toggle.onChange.Add(&toggle, [controller](bool isOn) { controller->ApplyAllMaterial(isOn); });
}

}  // namespace app
