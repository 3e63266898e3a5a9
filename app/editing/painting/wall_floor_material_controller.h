// Turns what people choose for floors, walls and mouldings into edits that can be undone.
#pragma once

#include <functional>

#include "app/catalogue/catalogue_fwd.h"
#include "app/commands/job_command.h"
#include "app/home/shell/painted_surface.h"
#include "engine/object/singleton.h"

namespace app {

struct PaintOptions;

class WallFloorMaterialController final : public engine::Singleton<WallFloorMaterialController> {
public:
    using Material = PaintedSurface::Material;

    // --- What the panels are about ---
    // All: every floor of the home, or the same of every wall of the room.
    void SetTarget(const PaintedSurface& surface, bool all);
    const PaintedSurface& GetTarget() const { return target; }
    bool IsTargetSelected() const;
    void ApplyAllMaterial(bool status);
    bool IsAllMaterial() const { return applyAll; }
    Material GetCurrentMaterialTarget() const;  // null when there is none, or none of its own
    std::string GetCurrentMaterialId() const;   // empty likewise

    // --- Choices, each one step of the history ---
    // A material may have to be fetched first. When it arrives, it doesn't go to surfaces that have left the
    // home or for which something else was chosen, and to none if people have undone or redone something
    // meanwhile.
    void SetMaterial(const std::shared_ptr<MaterialJson>& material);
    void SetPaintMaterial(const PaintOptions& paintOptions);
    void SetDefaultMaterial();        // of floors and walls
    bool HasDefaultMaterial() const;  // yes as long as it isn't known
    void SetAutomaticMaterial();      // a baseboard's is that of the floor, a cornice's that of the ceiling
    void ChangeSelectedMolding(MoldingsId moldingId);

    void OnCreated() override;

private:
    using Surfaces = std::vector<PaintedSurface>;
    using Edit =
        std::function<JobCommand(const PaintedSurface& surface)>;  // null: there is nothing to change

    Surfaces ChosenSurfaces() const;
    const Material& DefaultMaterial() const {
        return target.IsFloor() ? defaultFloorMaterial : defaultWallMaterial;
    }
    void Choose(const std::shared_ptr<MaterialJson>& material, std::function<void(engine::Material&)> finish);
    void Forget(const Surfaces& surfaces);
    static void Change(const Surfaces& surfaces, const Edit& edit);
    static void Change(const Surfaces& surfaces, const Material& material);

    PaintedSurface target;
    bool applyAll = false;
    Material defaultWallMaterial, defaultFloorMaterial;
    std::vector<std::shared_ptr<Surfaces>> choices;  // whose materials are on their way
};

}  // namespace app
