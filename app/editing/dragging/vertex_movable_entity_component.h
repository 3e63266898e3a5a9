// Drags a corner, with those of other rooms at its place.
#pragma once

#include "app/editing/dragging/movable_entity_component.h"

namespace app {

class VertexMovableEntityComponent final : public MovableEntityComponent {
public:
    bool IsEntitySelected(engine::Vector3 press) const override;

    // The corner first.
    static BuildingDrag::Corners WithMerged(VertexEntity& corner);

protected:
    std::unique_ptr<BuildingDrag> StartDrag() override;
    Step FindPlace(const BuildingDrag& drag, engine::Vector3 press, engine::Vector3 pointer) const override;
    HintKey Validate(const BuildingDrag& drag) const override;
};

}  // namespace app
