// Edits of the mouldings on a wall's faces. Undoing one gives the face the record that it had before.
#pragma once

#include "app/commands/job_command.h"
#include "app/home/moldings/wall_moldings.h"
#include "app/home/records/molding_data.h"

namespace app {

class WallMoldingJobCommand : public IJobCommand {
public:
    using Place = WallMoldings::Place;

    WallMoldingJobCommand(WallEntity& wall, Place place);

    void Execute() final;
    void Undo() final;
    void Redo() final { Execute(); }
    void Destroy() final {}
    std::string Summary() const final;

protected:
    virtual void Change(WallMoldings& moldings) = 0;

    const Place _place;

private:
    engine::Ref<WallEntity> _wall;
    const std::shared_ptr<const MoldingData> _originalMoldingData;
};

// Another profile.
class WallMoldingMoldingIdJobCommand final : public WallMoldingJobCommand {
public:
    WallMoldingMoldingIdJobCommand(WallEntity& wall, Place place, MoldingsId moldingId)
        : WallMoldingJobCommand(wall, place), _moldingId(moldingId) {}

private:
    void Change(WallMoldings& moldings) override { moldings.SetMoldingId(_place, _moldingId); }

    MoldingsId _moldingId;
};

// A material of its own.
class WallMoldingMaterialJobCommand final : public WallMoldingJobCommand {
public:
    WallMoldingMaterialJobCommand(WallEntity& wall, Place place, WallMoldings::Material material)
        : WallMoldingJobCommand(wall, place), _material(std::move(material)) {}

private:
    void Change(WallMoldings& moldings) override { moldings.SetMaterial(_place, _material); }

    WallMoldings::Material _material;
};

// The material of the floor or the ceiling.
class WallMoldingAutomaticMaterialJobCommand final : public WallMoldingJobCommand {
public:
    using WallMoldingJobCommand::WallMoldingJobCommand;

private:
    void Change(WallMoldings& moldings) override { moldings.SetAutomaticMaterial(_place); }
};

class WallMoldingRemoveJobCommand final : public WallMoldingJobCommand {
public:
    using WallMoldingJobCommand::WallMoldingJobCommand;

private:
    void Change(WallMoldings& moldings) override { moldings.Remove(_place); }
};

}  // namespace app
