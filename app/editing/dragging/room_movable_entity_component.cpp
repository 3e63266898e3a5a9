/*
 * Lets a press on a room's floor take hold of that room and carries the room along with the
 * pointer. StartDrag gathers corners from the nested locations into one BuildingDrag. FindPlace
 * and Validate then work from that drag and return places, lines or a hint instead of moving
 * anything themselves.
 */
#include "app/editing/dragging/room_movable_entity_component.h"

#include <array>

#include "app/home/rooms/location.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/world_manager.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"

namespace app {

using engine::Vector3;

static constexpr size_t MOST_FLOORS = 5;  // around a press

bool RoomMovableEntityComponent::IsEntitySelected(Vector3 press) const {
    std::array<engine::Collider*, MOST_FLOORS> buffer;
    const auto floors =
        engine::Physics::OverlapSphere(press, SELECTED_DISTANCE, buffer, engine::Layers::Mask({"Floor"}));
    return std::any_of(floors.begin(), floors.end(), [&](const engine::Collider* floor) {
        // Other rooms' floors can lie within the sphere too, so a floor counts only if the
        // Location above it is this very one.
        return floor->Owner().GetAbove<Location>() == Get<Location>();
    });
}

std::unique_ptr<BuildingDrag> RoomMovableEntityComponent::StartDrag() {
    BuildingDrag::Corners corners;
    for (const auto& one :
         WorldManager::Instance()->hierarchyIterator->GetNestedLocations(*Get<Location>())) {
        for (const auto& corner : one->GetLocationGraph().GetVertexInSequence()) corners.push_back(corner);
    }
    return std::make_unique<BuildingDrag>(std::move(corners));
}

MovableEntityComponent::Step RoomMovableEntityComponent::FindPlace(const BuildingDrag& drag, Vector3 press,
                                                                   Vector3 pointer) const {
    std::vector<Vector3> positions = drag.Origins();
    // The whole way from the press is added to the origins, not the way since the last step, so
    // repeated calls don't add up: press at x = 2, pointer at x = 5, and each origin moves by 3.
    for (Vector3& position : positions) position += pointer - press;
    const SnappedShape snapped = drag.Snap().SnapRoom(positions);
    // One offset for all positions keeps the rooms' arrangement among themselves.
    for (Vector3& position : positions) position += snapped.offset;
    return {std::move(positions), snapped.lines};
}

HintKey RoomMovableEntityComponent::Validate(const BuildingDrag& drag) const {
    const Location& room = *Get<Location>();
    std::vector<int> inside;
    for (const Location& one : room._sceneLocationNode->NestedLocations())
        inside.push_back(drag.NumberOf(one));
    return MovementValidation::RoomDrag(drag.Outlines(), drag.NumberOf(room), inside);
}

}  // namespace app
