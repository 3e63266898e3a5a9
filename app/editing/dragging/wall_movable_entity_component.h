// Drags a wall to either side, with its corners and those of other rooms at their places. Walls back to back
// with it come along.
#pragma once

#include "app/editing/dragging/movable_entity_component.h"

namespace app {

class WallMovableEntityComponent final : public MovableEntityComponent {
public:
    bool IsEntitySelected(engine::Vector3 press) const override;

protected:
    std::unique_ptr<BuildingDrag> StartDrag() override;
    Step FindPlace(const BuildingDrag& drag, engine::Vector3 press, engine::Vector3 pointer) const override;
    HintKey Validate(const BuildingDrag& drag) const override;
    engine::Vector3 PartOf(engine::Vector3 way) const override {
        return engine::Vector3::Project(way, normal);
    }

private:
    size_t startCount = 0;  // of the dragged corners, those at the wall's start; the others are at its end
    engine::Vector3 normal;
};

}  // namespace app
