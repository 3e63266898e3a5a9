// Opens the way between two rooms by hiding the wall between them, and closes it again. What hangs there goes
// and comes with it.
#pragma once

#include <vector>

#include "app/commands/objects/carried_objects.h"

namespace app {

class WallEntity;
class WallObjectEntity;

// With the walls back to back with it. What stood on their shelves comes down.
class WallHideJobCommand : public IJobCommand {
public:
    explicit WallHideJobCommand(WallEntity& wall) : _wall(wall) {}

    void Execute() override;
    void Undo() override;
    void Redo() override { Execute(); }
    void Destroy() override {}
    std::string Summary() const override;

private:
    struct Shelf {
        engine::Ref<WallObjectEntity> object;
        std::shared_ptr<CarriedObjects> things, earlier;  // earlier: when it was hidden the last time
    };

    engine::Ref<WallEntity> _wall;
    std::vector<engine::Ref<WallEntity>> hidden;
    std::vector<Shelf> shelves;
};

// What came down from their shelves and was left there stands on them again.
class ShowHideWallJobCommand : public IJobCommand {
public:
    explicit ShowHideWallJobCommand(WallEntity& hiddenWall) : _wall(hiddenWall) {}

    void Execute() override;
    void Undo() override;
    void Redo() override { Execute(); }
    void Destroy() override {}
    std::string Summary() const override;

private:
    engine::Ref<WallEntity> _wall;
    std::vector<engine::Ref<WallEntity>> shown;
    JobCommand ontoShelves;
};

}  // namespace app
