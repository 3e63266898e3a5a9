#include "app/editing/dragging/wall_movable_entity_component.h"

#include <array>

#include "app/commands/wall_transformation_initialiser.h"
#include "app/commands/walls/vertex_removal_action.h"
#include "app/editing/dragging/vertex_movable_entity_component.h"
#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/reference_list.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"

namespace app {

using engine::Vector3;

static constexpr size_t MOST_FACES = 25;  // around a press

bool WallMovableEntityComponent::IsEntitySelected(Vector3 press) const {
    const auto& wall = *Get<WallEntity>();
    const auto merged = WallMergedEntityComponent::GetMergedWalls(wall);
    std::array<engine::Collider*, MOST_FACES> buffer;
    const auto faces =
        engine::Physics::OverlapSphere(press, SELECTED_DISTANCE, buffer, engine::Layers::Mask({"WallFace"}));
    return std::any_of(faces.begin(), faces.end(), [&](const engine::Collider* face) {
        const auto* found = face->Owner().GetAbove<WallEntity>();
        return found == &wall || Contains(merged, found);
    });
}

std::unique_ptr<BuildingDrag> WallMovableEntityComponent::StartDrag() {
    auto& wall = *Get<WallEntity>();
    BuildingState before;
    // Neighbours' walls follow in their full length.
    WallTransformationInitialiser surroundings;
    surroundings.GetAllAdjacentLocationsOf(wall);
    for (const auto& room : surroundings.AttachedLocations) {
        if (room != wall.GetLocationBehaviour()) JoinLocationLinearWalls(*room, &wall);
    }
    normal = wall.GetWallNormal();
    auto corners = VertexMovableEntityComponent::WithMerged(*wall.m_startVertex);
    startCount = corners.size();
    for (const auto& corner : VertexMovableEntityComponent::WithMerged(*wall.m_endVertex))
        corners.push_back(corner);
    return std::make_unique<BuildingDrag>(std::move(corners), std::move(before));
}

MovableEntityComponent::Step WallMovableEntityComponent::FindPlace(const BuildingDrag& drag, Vector3 press,
                                                                   Vector3 pointer) const {
    const Vector3 moved = PartOf(pointer - press);
    std::vector<Vector3> positions = drag.Origins();
    const SnappedShape snapped =
        drag.Snap().SnapWall(positions.front() + moved, positions[startCount] + moved, normal);
    for (Vector3& position : positions) position += moved + snapped.offset;
    return {std::move(positions), snapped.lines};
}

HintKey WallMovableEntityComponent::Validate(const BuildingDrag& drag) const {
    const std::span places = drag.Places();
    return MovementValidation::WallDrag(drag.Outlines(), places.first(startCount),
                                        places.subspan(startCount));
}

}  // namespace app
