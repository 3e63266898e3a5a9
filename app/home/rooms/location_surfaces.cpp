// A room's floor and ceiling: what they are made of, their shapes, and whether low walls leave it open.
#include <algorithm>

#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/moldings/wall_moldings.h"
#include "app/home/reference_list.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/room_holes_builder.h"
#include "app/home/shell/ceiling_entity.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_faces.h"
#include "engine/graphics/reflection_probe.h"

namespace app {

using engine::Material;
using engine::Mesh;
using engine::Ref;
using engine::Shared;
using engine::Vector3;

static constexpr float PROBE_HEIGHT = 1.25f;  // above the floor, in metres

Shared<Material> ILocationBehaviour::GetFloorMaterial() const {
    return _location.GetFloor().GetMaterial();
}

// Null while the room has no ceiling entity.
Shared<Material> ILocationBehaviour::GetCeilingMaterial() const {
    const CeilingEntity* ceiling = _location.GetCeiling();
    return ceiling ? ceiling->GetMaterial() : nullptr;
}

void ILocationBehaviour::SetFloorMaterial(const Shared<Material>& material) {
    _location.GetFloor().SetNewFloorMaterial(material);
    // The check in the loop also picks this room's side of the wall as the active face, on which
    // the molding call then works, so the check has to come first.
    for (const auto& wall : Graph().GetWallsInSequence()) {
        // Baseboards between two rooms don't follow either floor.
        if (wall->GetWallFaces().SetActiveFaceByRoom()) {
            wall->GetWallMoldings()->SetMaterialInActiveFaceToBaseboardAutomatic(material);
        }
    }
}

// A low wall doesn't open the room if it is back to back with a high one or with that of an unrelated room.
bool ILocationBehaviour::CheckLocationType() const {
    std::vector<Ref<Location>> family;  // found when the first merged low wall asks for it
    for (const auto& wall : Graph().WallList) {
        if (wall->ReachesCeiling()) continue;
        const auto merged = WallMergedEntityComponent::GetMergedWalls(*wall);
        // An empty family means not yet looked up. The answer holds at least the room itself, so
        // the lookup happens at most once per call.
        if (!merged.empty() && family.empty()) family = _location.GetParentAndNestedLocations();
        // A low wall with no merged walls opens the room, because all_of is true for an empty
        // list. With two merged walls, one low in a nested room and one high, the high one makes
        // it false and the search goes on to the next wall.
        const bool opensRoom = std::all_of(merged.begin(), merged.end(), [&](const Ref<WallEntity>& other) {
            const Location& room = other->GetLocationBehaviour()->GetLocation();
            return !other->ReachesCeiling() && Contains(family, &room);
        });
        if (opensRoom) return true;
    }
    return false;
}

LocationType ILocationBehaviour::GetLocationType() const {
    return _location.GetLocationType();
}

void ILocationBehaviour::SetCeilingDependingOnWallHeight() {
    // A true answer means open, hence the negation.
    _location.EnableCeiling(!CheckLocationType());
    for (const auto& wall : Graph().WallList) wall->GetWallMoldings()->ShowCeilingCornices();
}

void ILocationBehaviour::BuildFloorMeshWithHoles(Mesh& floor) {
    // Read before the mesh is filled again, so it holds the bounds from before this build.
    originalBounds = _location.GetFloorColliderBounds();
    RoomHolesBuilder::BuildFloorWithHoles(Graph().GetVerticesPositionInSequence(), _location.GetFloorHoles(),
                                          floor);
    // The area comes from the inner corners alone, so walls don't count and rooms inside don't
    // reduce it.
    _location.SetRoomArea(RoomHolesBuilder::CalculateRoomArea(Graph().GetVerticesFromInsideInSequence()));
}

void ILocationBehaviour::BuildCeilingMeshWithHoles(Mesh& interior, Mesh& exterior, Mesh& exteriorCollider,
                                                   Mesh& frame) {
    RoomHolesBuilder::BuildCeilingWithHoles(Graph().GetVerticesPositionInSequence(), _location.Height,
                                            2 * Location::ThicknessHalf,
                                            {interior, exterior, exteriorCollider, frame});
}

void ILocationBehaviour::SetReflections() {
    const engine::Bounds floor = _location.GetFloorColliderBounds();
    engine::SceneObject& probe = *_location.m_ReflectionProbe;
    probe.pose.SetPosition(floor.Center() + Vector3::Up() * PROBE_HEIGHT);
    // Inactive ones must be included, as the template leaves the probe switched off until the last
    // line here turns it on.
    auto& light = *probe.GetBelow<engine::ReflectionProbe>(engine::Inactive::Include);
    light.SetSize({floor.Size().x, _location.Height, floor.Size().z});
    // Relative to the probe. At a height of 3 m it is 3 / 2 - 1.25 = 0.25 above it, so the box
    // reaches from 1.25 below the probe, at the floor, to 1.75 above it, at the ceiling.
    light.SetMiddle(Vector3::Up() * (_location.Height / 2 - PROBE_HEIGHT));
    probe.SetActive(true);
}

}  // namespace app
