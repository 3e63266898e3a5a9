/*
 * Checks whether a wall can be divided, and splits it and the walls merged with it halfway between
 * their ends. WhyNot gives the first obstacle it finds, or an empty hint if there is none. Execute
 * does the work inside Change and keeps a vertex, from which IsThere later tells whether the
 * division still stands.
 */
#include "app/commands/walls/wall_divide_job_command.h"

#include "app/commands/walls/wall_objects_removal.h"
#include "app/core/texts/localization_helper.h"
#include "app/home/rooms/location.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/world_manager.h"
#include "app/placement/home_plan.h"

namespace app {

HintKey WallDivideJobCommand::WhyNot(WallEntity& wall) {
    const HomePlan home(*WorldManager::Instance()->hierarchyIterator);
    HintKey hint =
        ConstructionRules::HalvesTooShort(wall.m_startVertex->GetPosition(), wall.m_endVertex->GetPosition());
    for (const auto& one : WithMergedWalls(wall)) {
        const PlanPlace place = home.PlaceOf(*one->m_startVertex);
        // An earlier hint is kept, so one about the length goes before those about the middle.
        if (hint.empty())
            hint = ConstructionRules::MiddleInAnotherWall(home.outlines.Room(place.room), place.corner);
    }
    return hint;
}

void WallDivideJobCommand::Execute() {
    const auto walls = WithMergedWalls(*_wall);
    Change(RoomsOf(walls), [&] {
        for (const auto& wall : walls) {
            // Ends at (0, 0, 0) and (4, 0, 0) give (2, 0, 0).
            const auto place = (wall->m_startVertex->GetPosition() + wall->m_endVertex->GetPosition()) / 2;
            middle = wall->SetSuccesiveWall(*wall, place).first;
        }
    });
}

bool WallDivideJobCommand::IsThere() const {
    return middle && middle->Owner().IsActive();
}

std::string WallDivideJobCommand::Summary() const {
    return Localized("JOB_09", "Pared dividida");
}

}  // namespace app
