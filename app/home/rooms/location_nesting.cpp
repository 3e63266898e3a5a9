// Rooms inside rooms: who stands on whose floor, and the holes that this cuts.
#include <algorithm>
#include <array>

#include "app/core/utils.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/tree/scene_hierarchy_builder.h"
#include "engine/physics/physics.h"

namespace app {

using engine::Ref;
using engine::Vector3;

static constexpr float HOLE_REACH = 0.95f;  // from the inner corners towards the middle of the walls
static constexpr size_t MOST_FLOORS = 10;   // on top of one another

Location* Location::GetContainer() const {
    const auto node = _sceneLocationNode->GetParentLocationNode();
    return node ? dynamic_cast<Location*>(node->GetEntity().Get()) : nullptr;
}

bool Location::IsInside(const Location& other) const {
    const Location* room = GetContainer();
    while (room && room != &other) room = room->GetContainer();
    return room != nullptr;
}

std::vector<Ref<Location>> Location::GetParentAndNestedLocations() {
    std::vector<Ref<Location>> rooms;
    for (Location* room = this; room; room = room->GetContainer()) rooms.push_back(*room);
    for (Location& nested : _sceneLocationNode->NestedLocations()) rooms.push_back(nested);
    return rooms;
}

// Whether it is large enough. Their corners alone may tell otherwise, where a wall of it bends inwards.
static bool MayHold(const Location& room, const Location& inside) {
    constexpr float INEXACT = 0.01f;  // in square metres
    const auto areaOf = [](const Location& one) {
        return Utils::GetPolygonArea(one.GetLocationGraph().GetVerticesPositionInSequence());
    };
    return areaOf(room) > areaOf(inside) - INEXACT;
}

// The rooms whose floors lie below the point, the uppermost floor first. Those inside this one may be as
// large as it is, but can't hold it.
std::vector<Location*> Location::DetectLocationsContainer(Vector3 point) const {
    std::array<engine::Hit, MOST_FLOORS> buffer;
    std::vector<Location*> rooms;
    for (const engine::Hit& hit : engine::Physics::RaycastAll(
             {point, Vector3::Down()}, buffer, engine::INFINITE, engine::Layers::Mask({"Floor"}))) {
        const auto* floor = hit.object->Get<FloorEntity>();
        if (!floor) continue;
        Location& room = floor->GetLocationBehaviour()->GetLocation();
        if (&room != this && !room.IsInside(*this) && MayHold(room, *this)) rooms.push_back(&room);
    }
    return rooms;
}

Location* Location::GetLocationContainer() const {
    std::vector<Vector3> points;  // surely inside, not on the line that both rooms share
    for (const auto& corner : _locationGraph.GetVertexInSequence()) {
        if (corner->HasFaces()) points.push_back(corner->GetRoomInsideVertexPosition());
    }
    // Between its corners may be somebody else's floor.
    const Vector3 center = _locationBehaviour->GetLocationCenter();
    if (Utils::InsidePolygon(_locationGraph.GetVerticesPositionInSequence(), center))
        points.push_back(center);
    if (points.empty()) return nullptr;
    std::vector<Location*> candidates = DetectLocationsContainer(points.back());
    for (const Vector3 point : points) {
        if (candidates.empty()) break;
        const std::vector<Location*> below = DetectLocationsContainer(point);
        std::erase_if(candidates, [&](Location* room) {
            return std::find(below.begin(), below.end(), room) == below.end();
        });
    }
    return candidates.empty() ? nullptr : candidates.front();
}

void Location::CheckIsLocationIsContainedByOther() {
    Location* container = GetLocationContainer();
    isNestedLocation = container != nullptr;
    if (container) {
        container->GetLocationBehaviour()->AddNestedLocationNode(_sceneLocationNode);
        _sceneLocationNode->AddParentLocationNode(container->_sceneLocationNode);
        RebuildHolesInParentNode();
    } else {
        _sceneLocationNode->DeleteNodeFromHierarchy();
        SceneHierarchyBuilder::Instance().AddLocationNode(_sceneLocationNode);
    }
    _locationBehaviour->SetCeilingDependingOnWallHeight();
}

std::vector<Vector3> Location::GetHoleOutline() const {
    const std::vector<Vector3> inside = _locationGraph.GetVerticesFromInsideInSequence();
    std::vector<Vector3> outline = _locationGraph.GetVerticesPositionInSequence();
    for (size_t i = 0; i < outline.size(); ++i) outline[i] = Vector3::Lerp(inside[i], outline[i], HOLE_REACH);
    return outline;
}

std::vector<std::vector<Vector3>> Location::GetFloorHoles() const {
    std::vector<std::vector<Vector3>> holes;
    for (const Location& nested : _sceneLocationNode->NestedLocationsOnlySons()) {
        if (nested.cutsHole) holes.push_back(nested.GetHoleOutline());
    }
    return holes;
}

void Location::RebuildParentNode() {
    if (!std::exchange(cutsHole, false)) return;
    if (Location* container = GetContainer()) container->ReBuildLocationMesh();
}

void Location::RebuildHolesInParentNode() {
    Location* container = GetContainer();
    if (!container) return;
    cutsHole = true;
    container->ReBuildLocationMesh();
}

}  // namespace app
