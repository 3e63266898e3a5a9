// Takes a room out of the scene, with the rooms inside it.
#pragma once

#include <optional>

#include "app/commands/job_command.h"
#include "app/commands/moving/building_state.h"
#include "engine/object/object.h"

namespace app {

class Location;

class LocationRemovalJobCommand : public IJobCommand {
public:
    explicit LocationRemovalJobCommand(Location& location) : _location(location) {}

    void Execute() override;
    void Undo() override;
    void Redo() override { Execute(); }
    void Destroy() override {}  // it stays parked until the scene is cleared
    std::string Summary() const override;

    // Hidden, with its neighbours as they are without it.
    static void Park(Location& room);
    static void BringBack(Location& room);

private:
    engine::Ref<Location> _location;
    std::optional<BuildingState> before;
};

}  // namespace app
