/*
 * Hides a wall with those merged with it, or shows them again, and moves what stood on their
 * shelves accordingly. The two commands meet in the CameDown component of each shelf: hiding
 * leaves the carried things there, and showing reads them to build the moves back. Both collect
 * their walls anew in Execute, which also serves as Redo.
 */
#include "app/commands/walls/wall_hide_job_command.h"

#include "app/commands/multiple_job_commands.h"
#include "app/commands/walls/wall_objects_removal.h"
#include "app/core/texts/localization_helper.h"
#include "app/home/objects/wall_object_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"

namespace app {

// Of a shelf, however long its wall stays hidden.
class CameDown final : public engine::Component {
public:
    std::shared_ptr<CarriedObjects> things;
};

void WallHideJobCommand::Execute() {
    hidden = WithMergedWalls(*_wall);
    shelves.clear();
    const Stacks stacks;
    for (const auto& object : ObjectsOn(hidden)) {
        auto things = std::make_shared<CarriedObjects>(*object, stacks);
        // Objects that carried nothing get no entry, so their CameDown stays as it was.
        if (!things->All().empty()) shelves.push_back({object, std::move(things), {}});
    }
    for (const auto& wall : hidden) wall->GetWallVisibility().SetHideWall();
    for (Shelf& shelf : shelves) {
        shelf.things->ComeDown();
        // The component takes the new things, and what it held before is kept for Undo to put
        // back.
        shelf.earlier = std::exchange(shelf.object->Owner().GetOrAdd<CameDown>().things, shelf.things);
    }
}

void WallHideJobCommand::Undo() {
    for (const auto& wall : hidden) wall->GetWallVisibility().SetShowWall();
    for (const Shelf& shelf : shelves) {
        shelf.things->GoBack();
        shelf.object->Get<CameDown>()->things = shelf.earlier;
    }
}

void ShowHideWallJobCommand::Execute() {
    shown = WithMergedWalls(*_wall);
    // Only walls that are hidden now stay in the list, so Undo doesn't hide one that was visible
    // before.
    std::erase_if(shown, [](const auto& wall) { return !wall->GetWallVisibility().GetIsHideWall(); });
    for (const auto& wall : shown) wall->GetWallVisibility().SetShowWall();
    std::vector<JobCommand> moves;
    for (const auto& object : ObjectsOn(shown)) {
        const auto* cameDown = object->Get<CameDown>();
        // The component outlives an Undo, which may have put back a null pointer, so both are
        // checked.
        if (cameDown && cameDown->things) cameDown->things->AddReturns(moves);
    }
    ontoShelves = std::make_shared<MultipleJobCommandsInOneJobCommand>(std::move(moves));
    ontoShelves->Execute();
}

void ShowHideWallJobCommand::Undo() {
    // In reverse order of Execute: the things leave the shelves before the walls are hidden.
    ontoShelves->Undo();
    for (const auto& wall : shown) wall->GetWallVisibility().SetHideWall();
}

std::string WallHideJobCommand::Summary() const {
    return Localized("JOB_11", "Pared oculta");
}

std::string ShowHideWallJobCommand::Summary() const {
    return Localized("JOB_12", "Pared a la vista");
}

}  // namespace app
