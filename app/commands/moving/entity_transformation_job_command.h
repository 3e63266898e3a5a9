// Walls, corners or rooms have been dragged: puts the home together as they lie now. Undo and redo bring back
// what the home was before and after it, and rebuild only what is different.
#pragma once

#include <optional>

#include "app/commands/job_command.h"
#include "app/commands/moving/building_state.h"

namespace app {

class EntityTransformationJobCommand : public IJobCommand {
public:
    // The site has the rooms of these corners.
    EntityTransformationJobCommand(BuildingState before, BuildingSite site,
                                   std::vector<engine::Ref<VertexEntity>> movedCorners);

    void Execute() override;
    void Undo() override;
    void Redo() override;
    void Destroy() override;
    std::string Summary() const override;

private:
    void RemoveLostWalls(Location& room) const;
    void HandOverObjects() const;
    void RemoveTraces() const;

    const BuildingState _before;
    std::optional<BuildingState> _after;
    BuildingSite _site;
    std::vector<engine::Ref<VertexEntity>> _corners;
    bool _isDone = false;
};

}  // namespace app
