/*
 * Keeps the surface that the panels are about and carries out what is chosen for it, or for all
 * surfaces like it. A material that must be fetched goes through Choose, which lists its surfaces
 * in choices until it arrives; default and automatic materials are applied at once, after Forget
 * has taken their surfaces off that list. Either way Change asks for one command per surface and
 * hands them to JobManager as a single job. A late arrival counts only while its entry is still in
 * choices.
 */
#include "app/editing/painting/wall_floor_material_controller.h"

#include <algorithm>

#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/commands/job_manager.h"
#include "app/commands/material_wall_location_job_command.h"
#include "app/commands/multiple_job_commands.h"
#include "app/commands/wall_molding_job_commands.h"
#include "app/core/utils.h"
#include "app/editing/edition_manager.h"
#include "app/editing/painting/paint_options.h"
#include "app/editing/picking/picker_mode.h"
#include "app/home/shell/wall_entity.h"
#include "app/ui/events/editing_events.h"
#include "app/view/material_events.h"

namespace app {

using Material = WallFloorMaterialController::Material;

void WallFloorMaterialController::OnCreated() {
    // The pointer to a member says which of the two defaults is filled when its material arrives.
    const auto fetch = [this](const std::string& id, Material WallFloorMaterialController::*usual) {
        AssetResourceHandler::GetMaterialById(id,
                                              [self = engine::Ref(*this), usual](const Material& material) {
                                                  // The material may arrive when the controller is
                                                  // gone; the reference is empty then.
                                                  if (!self) return;
                                                  (*self).*usual = material;
                                                  // Until now HasDefaultMaterial has answered yes for
                                                  // want of a material to compare with, so the buttons
                                                  // must be asked again.
                                                  UIEvents::Trigger_CleanButtonConfiguration();
                                              });
    };
    const auto ids = InstalledDefaultMaterials();
    fetch(ids->wallMaterialId, &WallFloorMaterialController::defaultWallMaterial);
    fetch(ids->floorMaterialId, &WallFloorMaterialController::defaultFloorMaterial);
    SceneEvents::OnSelectionCleared.Add(this, [this] { applyAll = false; });
    // An edit by what arrives now would take away what is left to redo.
    JobManager::Instance()->onEdited.Add(this, [this] {
        // Steps left to redo mean that something was undone. Emptying the list is enough to stop
        // what is on its way, since each arrival looks for its own entry first.
        if (!JobManager::Instance()->GetRedoActions().empty()) choices.clear();
    });
}

// --- What the panels are about ---

void WallFloorMaterialController::SetTarget(const PaintedSurface& surface, bool all) {
    target = surface;
    applyAll = all;
}

bool WallFloorMaterialController::IsTargetSelected() const {
    const Entity* selected = EditionManager::Instance()->m_pickerMode->GetSelectedEntity();
    return selected && target.IsPartOf(*selected);
}

void WallFloorMaterialController::ApplyAllMaterial(bool status) {
    applyAll = status;
    UIEvents::Trigger_CleanButtonConfiguration();
}

// Null for floors and the faces of walls. The pointer leads into the wall's own data, so read it
// at once and don't keep it across an edit.
static const MoldingData* RecordOf(const PaintedSurface& surface) {
    const auto place = surface.GetMolding();
    return place ? &surface.GetWall()->GetWallMoldings()->GetMoldingData(*place) : nullptr;
}

// Null for a moulding that follows another surface or isn't there at all. Floors and faces have no
// record, so they give the material they wear.
static Material OwnMaterial(const PaintedSurface& surface) {
    const MoldingData* molding = RecordOf(surface);
    const bool hasNone = molding && (molding->automaticMaterial || molding->moldingId == MoldingsId::none);
    return hasNone ? nullptr : surface.GetMaterial();
}

Material WallFloorMaterialController::GetCurrentMaterialTarget() const {
    return target.IsThere() ? OwnMaterial(target) : nullptr;
}

std::string WallFloorMaterialController::GetCurrentMaterialId() const {
    const Material material = GetCurrentMaterialTarget();
    return material ? Utils::GetMaterialNameId(*material) : "";
}

std::vector<PaintedSurface> WallFloorMaterialController::ChosenSurfaces() const {
    if (!target.IsThere()) return {};
    return applyAll ? target.AllAlike() : Surfaces{target};
}

// --- Choices ---

void WallFloorMaterialController::Forget(const Surfaces& surfaces) {
    // The lists are shared with the callbacks in Choose, so a surface removed here is also spared
    // when the material arrives. If walls A, B and C are waiting and B gets another choice, the
    // first material still goes to A and C.
    for (const auto& choice : choices) {
        std::erase_if(*choice, [&](const PaintedSurface& surface) {
            return std::find(surfaces.begin(), surfaces.end(), surface) != surfaces.end();
        });
    }
    // A choice without surfaces would have nothing left to change; without its entry, its callback
    // stops at once.
    std::erase_if(choices, [](const auto& choice) { return choice->empty(); });
}

void WallFloorMaterialController::Choose(const std::shared_ptr<MaterialJson>& record,
                                         std::function<void(engine::Material&)> finish) {
    const auto choice = std::make_shared<Surfaces>(ChosenSurfaces());
    Forget(*choice);
    // Added only after Forget, which would otherwise empty the new choice as well.
    choices.push_back(choice);
    const auto end = [self = engine::Ref(*this), choice, finish](const Material& material) {
        // Erasing is also the test: 0 means that the choice was forgotten or the list cleared. It
        // lets each choice be applied once at most, even if the callback ran again.
        if (!self || std::erase(self->choices, choice) == 0) return;
        // The finish goes on before Change, because IsSame compares the finished material with
        // what each surface wears.
        finish(*material);
        Change(*choice, material);
    };
    AssetResourceHandler::GetMaterial(end, record, EntitySize::ExtraLarge);
}

void WallFloorMaterialController::Change(const Surfaces& surfaces, const Edit& edit) {
    std::vector<JobCommand> edits;
    for (const PaintedSurface& surface : surfaces) {
        // Surfaces may have left the home while a material was on its way, so each is asked before
        // its edit is made.
        if (const JobCommand one = surface.IsThere() ? edit(surface) : nullptr) edits.push_back(one);
    }
    // Without this, choosing what is already there would add an empty step to the history.
    if (edits.empty()) return;
    JobManager::Instance()->AddJob(std::make_shared<MultipleJobCommandsInOneJobCommand>(std::move(edits)));
}

// They may have come at different qualities.
static bool IsSame(const Material& one, const Material& other) {
    if (!one || !other || Utils::GetMaterialNameId(*one) != Utils::GetMaterialNameId(*other)) return false;
    PaintOptions first, second;
    first.SetMaterial(*one);
    second.SetMaterial(*other);
    // Colours are compared as hex text, so tiny differences between floats don't count, while
    // grain and roughness must be equal. SetMaterial has made both colours opaque, so fading
    // doesn't count either.
    return first.color.ToHex() == second.color.ToHex() && first.normal == second.normal &&
           first.roughness == second.roughness && first.hasAlbedo == second.hasAlbedo;
}

void WallFloorMaterialController::Change(const Surfaces& surfaces, const Material& material) {
    Change(surfaces, [&](const PaintedSurface& surface) -> JobCommand {
        // OwnMaterial is null for an automatic moulding, and null is never the same. Choosing the
        // very material it shows is therefore still an edit, which makes it the moulding's own.
        if (IsSame(OwnMaterial(surface), material)) return nullptr;
        if (const auto molding = surface.GetMolding())
            return std::make_shared<WallMoldingMaterialJobCommand>(*surface.GetWall(), *molding, material);
        // Its first one may still be on its way: then there would be nothing to go back to.
        if (!surface.GetMaterial()) return nullptr;
        return std::make_shared<MaterialWallLocationJobCommand>(surface, material);
    });
}

void WallFloorMaterialController::SetMaterial(const std::shared_ptr<MaterialJson>& material) {
    Choose(material, [](engine::Material&) {});
}

void WallFloorMaterialController::SetPaintMaterial(const PaintOptions& paint) {
    // The paint is captured by value, since the caller's options may be gone by the time the
    // material arrives.
    Choose(paint.materialJson, [paint](engine::Material& material) { paint.ApplyOptions(material); });
}

void WallFloorMaterialController::SetDefaultMaterial() {
    const Surfaces surfaces = ChosenSurfaces();
    // Done even if the default isn't known yet: what was on its way to these surfaces no longer
    // arrives there.
    Forget(surfaces);
    // A copy, so that the surfaces don't share the stored default, against which
    // HasDefaultMaterial compares.
    if (DefaultMaterial()) Change(surfaces, DefaultMaterial()->Copy());
}

bool WallFloorMaterialController::HasDefaultMaterial() const {
    if (!DefaultMaterial()) return true;
    const Surfaces surfaces = ChosenSurfaces();
    // With no target there are no surfaces, and the answer is yes.
    return std::all_of(surfaces.begin(), surfaces.end(), [this](const PaintedSurface& surface) {
        return IsSame(surface.GetMaterial(), DefaultMaterial());
    });
}

void WallFloorMaterialController::SetAutomaticMaterial() {
    const Surfaces surfaces = ChosenSurfaces();
    Forget(surfaces);
    Change(surfaces, [](const PaintedSurface& surface) -> JobCommand {
        // No material of its own, though there is a moulding, means that it is automatic already.
        // The chosen surfaces must be mouldings, as RecordOf gives null for others.
        if (!OwnMaterial(surface) && RecordOf(surface)->moldingId != MoldingsId::none) return nullptr;
        return std::make_shared<WallMoldingAutomaticMaterialJobCommand>(*surface.GetWall(),
                                                                        *surface.GetMolding());
    });
}

void WallFloorMaterialController::ChangeSelectedMolding(MoldingsId id) {
    Change(ChosenSurfaces(), [id](const PaintedSurface& surface) -> JobCommand {
        WallEntity& wall = *surface.GetWall();
        // Only for mouldings: floors and faces have no place to read here.
        const WallMoldings::Place place = *surface.GetMolding();
        if (RecordOf(surface)->moldingId == id) return nullptr;
        // Taking a moulding away has its own command; the other one is for changing to a shape
        // that exists.
        if (id == MoldingsId::none) return std::make_shared<WallMoldingRemoveJobCommand>(wall, place);
        return std::make_shared<WallMoldingMoldingIdJobCommand>(wall, place, id);
    });
}

}  // namespace app
