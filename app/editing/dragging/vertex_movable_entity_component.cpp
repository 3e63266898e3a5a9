#include "app/editing/dragging/vertex_movable_entity_component.h"

#include "app/home/rooms/merged_entity_component.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"

namespace app {

using engine::Vector3;

BuildingDrag::Corners VertexMovableEntityComponent::WithMerged(VertexEntity& corner) {
    BuildingDrag::Corners corners{corner};
    for (const auto& peer : corner.GetEntityComponent<MergedEntityComponent>()->GetEntities()) {
        if (peer) corners.push_back(static_cast<VertexEntity&>(*peer->GetEntityAttached()));
    }
    return corners;
}

bool VertexMovableEntityComponent::IsEntitySelected(Vector3 press) const {
    press.y = Pose().Position().y;
    return Vector3::Distance(press, Pose().Position()) < SELECTED_DISTANCE;
}

std::unique_ptr<BuildingDrag> VertexMovableEntityComponent::StartDrag() {
    return std::make_unique<BuildingDrag>(WithMerged(*Get<VertexEntity>()));
}

MovableEntityComponent::Step VertexMovableEntityComponent::FindPlace(const BuildingDrag& drag, Vector3,
                                                                     Vector3 pointer) const {
    const auto& corner = *Get<VertexEntity>();
    std::vector<Vector3> neighbours;
    for (const auto& wall : corner.GetAttachedWalls())
        neighbours.push_back(wall->GetOppositeVertex(corner)->GetPosition());
    pointer.y = corner.GetPosition().y;
    const SnappedCorner snapped = drag.Snap().SnapCorner(pointer, neighbours);
    return {std::vector(drag.Places().size(), snapped.position), {snapped.lines}};
}

HintKey VertexMovableEntityComponent::Validate(const BuildingDrag& drag) const {
    return MovementValidation::CornerDrag(drag.Outlines(), drag.Places());
}

}  // namespace app
