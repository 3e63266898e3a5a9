#include "app/view/materials/wall_floor_material_controller.h"

#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/commands/job_manager.h"
#include "app/commands/material_wall_location_job_command.h"
#include "app/commands/multiple_job_commands.h"
#include "app/core/utils.h"

namespace app {

std::string WallFloorMaterialController::GetCurrentMaterialId() const {
    const auto material = target.IsThere() ? target.GetMaterial() : nullptr;
    return material ? Utils::GetMaterialNameId(*material) : "";
}

static void Paint(const std::vector<PaintedSurface>& surfaces, const PaintedSurface::Material& material) {
    std::vector<JobCommand> edits;
    for (const PaintedSurface& one : surfaces) {
        if (one.GetMaterial())  // else its first one is still on its way, and there is nothing to go back to
            edits.push_back(std::make_shared<MaterialWallLocationJobCommand>(one, material));
    }
    if (edits.empty()) return;
    JobManager::Instance()->AddJob(std::make_shared<MultipleJobCommandsInOneJobCommand>(std::move(edits)));
}

void WallFloorMaterialController::SetMaterial(const std::shared_ptr<MaterialJson>& record) {
    const int choice = ++*choices;
    const auto paint = [choice, last = choices, surface = target,
                        all = applyAll](const PaintedSurface::Material& material) {
        if (!material || choice != *last || !surface.IsThere()) return;
        Paint(all ? surface.AllAlike() : std::vector{surface}, material);
    };
    AssetResourceHandler::GetMaterial(paint, record, EntitySize::ExtraLarge);
}

}  // namespace app
