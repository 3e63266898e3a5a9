// Puts a new room into the scene; and builds the rooms of a project that is being opened.
#pragma once

#include <optional>
#include <vector>

#include "app/commands/job_command.h"
#include "app/commands/moving/building_state.h"
#include "app/home/records/records_fwd.h"
#include "engine/object/object.h"
#include "engine/time/routine.h"

namespace app {

class Location;

class LocationInstallationJobCommand : public IJobCommand {
public:
    explicit LocationInstallationJobCommand(std::shared_ptr<LocationData> location)
        : _locationData(std::move(location)) {}

    void Execute() override;
    void Undo() override;
    void Redo() override;
    void Destroy() override {}  // an undone room stays parked until the scene is cleared
    std::string Summary() const override;

    // A room in each frame, not as edits. Tells of every room, and at last that loading has ended. Those
    // that can't be built stay among the scene tree's unbuilt rooms; the others are still worth having.
    static engine::Routine Execute(std::vector<std::shared_ptr<LocationData>> rooms);

    // A new room, as an edit. It appears when its materials have been fetched.
    static void CreateLocationFromData(std::vector<engine::Vector3> locationVertices);

private:
    std::shared_ptr<LocationData> _locationData;
    engine::Ref<Location> _entity;
    std::optional<BuildingState> before, after;  // it may divide and raise the walls of neighbours
};

}  // namespace app
