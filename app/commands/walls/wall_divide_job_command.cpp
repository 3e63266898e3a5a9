#include "app/commands/walls/wall_divide_job_command.h"

#include "app/commands/walls/wall_objects_removal.h"
#include "app/home/rooms/location.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"

namespace app {

void WallDivideJobCommand::Execute() {
    const auto walls = WithMergedWalls(*_wall);
    Change(RoomsOf(walls), [&] {
        for (const auto& wall : walls) {
            const auto middle = (wall->m_startVertex->GetPosition() + wall->m_endVertex->GetPosition()) / 2;
            _verticesCreated.push_back(wall->SetSuccesiveWall(*wall, middle).first);
        }
    });
}

}  // namespace app
