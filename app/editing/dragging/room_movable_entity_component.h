// Drags a whole room, with the rooms inside it and everything in them.
#pragma once

#include "app/editing/dragging/movable_entity_component.h"

namespace app {

class RoomMovableEntityComponent final : public MovableEntityComponent {
public:
    bool IsEntitySelected(engine::Vector3 press) const override;

protected:
    std::unique_ptr<BuildingDrag> StartDrag() override;
    Step FindPlace(const BuildingDrag& drag, engine::Vector3 press, engine::Vector3 pointer) const override;
    HintKey Validate(const BuildingDrag& drag) const override;
};

}  // namespace app
