// Gives a room's floor or the face of a wall another material.
#pragma once

#include "app/commands/job_command.h"
#include "app/home/shell/painted_surface.h"

namespace app {

class MaterialWallLocationJobCommand : public IJobCommand {
public:
    using Material = PaintedSurface::Material;

    MaterialWallLocationJobCommand(PaintedSurface surface, Material newMaterial)
        : _surface(std::move(surface)),
          _originalMaterial(_surface.GetMaterial()),
          _newMaterial(std::move(newMaterial)) {}

    void Execute() override { _surface.SetMaterial(_newMaterial); }
    void Undo() override { _surface.SetMaterial(_originalMaterial); }
    void Redo() override { Execute(); }
    void Destroy() override {}
    const Material& NewMaterial() const { return _newMaterial; }

private:
    PaintedSurface _surface;
    Material _originalMaterial, _newMaterial;
};

}  // namespace app
