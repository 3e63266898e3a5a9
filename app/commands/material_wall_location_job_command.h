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
          _awaited(_surface.GetAwaited()),
          _newMaterial(std::move(newMaterial)) {}

    void Execute() override { _surface.SetMaterial(_newMaterial); }
    void Undo() override {
        _surface.SetMaterial(_originalMaterial);
        if (_awaited) _surface.Await(*_awaited);
    }
    void Redo() override { Execute(); }
    void Destroy() override {}
    std::string Summary() const override;

private:
    PaintedSurface _surface;
    Material _originalMaterial;
    std::shared_ptr<MaterialData> _awaited;  // the original one is only what is shown until it comes
    Material _newMaterial;
};

}  // namespace app
