// Gives the face of a wall another material.
#pragma once

#include "app/commands/job_command.h"
#include "engine/graphics/material.h"
#include "engine/object/object.h"

namespace app {

class WallEntity;

class MaterialWallLocationJobCommand : public IJobCommand {
public:
    using Material = engine::Shared<engine::Material>;

    // The face that is active now.
    MaterialWallLocationJobCommand(Material originalMat, Material newMaterial, WallEntity& entity);

    void Execute() override { ChangeWallMaterial(_newMaterial); }
    void Undo() override { ChangeWallMaterial(_originalMaterial); }
    void Redo() override { Execute(); }
    void Destroy() override {}

private:
    void ChangeWallMaterial(const Material& mat);

    Material _originalMaterial, _newMaterial;
    engine::Ref<WallEntity> _wallEntity;
    int _activeFace;
};

}  // namespace app
