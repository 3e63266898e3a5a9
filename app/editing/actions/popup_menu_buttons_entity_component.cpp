#include "app/editing/actions/popup_menu_buttons_entity_component.h"

#include <algorithm>

#include "app/editing/dragging/object_transform_controller.h"
#include "app/home/objects/wall_object_entity.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"

namespace app {

using engine::Vector2;
using engine::Vector3;
using Place = PopupMenuButtonsEntityComponent::Place;

// Between an entity and its buttons, in metres.
static constexpr float POSITION_XZ_PADDING = 0.2f, POSITION_WALL_XZ_PADDING = 0.3f, ABOVE_ROOM = 0.775f,
                       BEYOND_DISTANCES = 0.6f;

std::vector<Place> PopupMenuButtonsCornerEntityComponent::GetEntityPopupSceneMenuPlaces() const {
    return {{Pose().Position() + Vector3{POSITION_XZ_PADDING, 0, POSITION_XZ_PADDING}, {1, 1}}};
}

// Beyond one of its ends, where they cover neither the wall nor the rooms beside it, or else in such a room:
// people may want to drag it.
std::vector<Place> PopupMenuButtonsWallEntityComponent::GetEntityPopupSceneMenuPlaces() const {
    const auto& wall = *Get<WallEntity>();
    const Vector3 start = wall.m_startVertex->GetPosition(), end = wall.m_endVertex->GetPosition(),
                  way = wall.GetWallDirection();
    const bool isAcross = std::fabs(way.x) > std::fabs(way.z);
    const float side = (isAcross ? way.x : way.z) < 0 ? -1 : 1;
    const Vector2 along = isAcross ? Vector2{side, 0} : Vector2{0, side}, aside{along.y, -along.x};
    const auto beside = [](Vector3 point, Vector2 away) {
        return Place{point + Vector3{away.x, 0, away.y} * POSITION_WALL_XZ_PADDING, away};
    };
    const Vector3 middle = (start + end) / 2;
    return {beside(end, along), beside(start, -along), beside(middle, aside), beside(middle, -aside)};
}

std::vector<Place> PopupMenuButtonsRoomEntityComponent::GetEntityPopupSceneMenuPlaces() const {
    const ILocationBehaviour& room = *_entity->GetLocationBehaviour();
    Vector3 point = room.GetLocationCenter();
    for (const auto& wall : room.GetWallList()) point.z = std::max(point.z, wall->GetBounds().max.z);
    return {{point + Vector3{0, 0, ABOVE_ROOM}, {0, 1}}};
}

// Clear of the ring by which it is turned; on a wall, beyond its distances to both corners.
std::vector<Place> PopupMenuButtonsObjectEntityComponent::GetEntityPopupSceneMenuPlaces() const {
    auto& object = static_cast<ObjectEntity&>(*_entity);
    const Vector3 size = object.GetBounds().Size();
    const float least = dynamic_cast<const WallObjectEntity*>(&object)
                            ? BEYOND_DISTANCES
                            : ObjectTransformController::Instance()->RingRadius() / std::sqrt(2.0f);
    const float aside = std::max({size.x / 2, size.z / 2, least}) + POSITION_XZ_PADDING;
    std::vector<Place> places;
    for (const Vector2 corner : {Vector2{1, 1}, {1, -1}, {-1, 1}, {-1, -1}})
        places.push_back({object.Pose().Position() + Vector3{corner.x, 0, corner.y} * aside, corner});
    return places;
}

}  // namespace app
