/*
 * Turns the corners of an outline into a room record, and a room record into a room in the scene.
 * BuildLocation checks the record, copies the interior prefab under the world's root and then
 * calls the building steps of Location in their fixed order, from the first wall to CompleteRoom.
 * Only the completed room is fitted into a room around it, merged and given separate faces.
 */
#include "app/home/rooms/location_data_builder.h"

#include <algorithm>
#include <stdexcept>

#include "app/home/records/location_data.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/merged_entity_component.h"
#include "app/home/static_resources.h"
#include "app/home/world_manager.h"

namespace app {

using engine::Vector3;

// Does not check the number of corners: fewer than three give a record that BuildLocation refuses.
std::shared_ptr<LocationData> LocationDataBuilder::CreateLocationData(
    const std::vector<Vector3>& locationVertices) {
    // The height of the given corner is dropped, so all walls of the record start from the same
    // vertex height.
    const auto atCornerHeight = [](Vector3 corner) {
        return VertData::Make({corner.x, BuildMeasures::GetVertexHeight(), corner.z});
    };
    std::vector<std::shared_ptr<WallData>> walls;
    for (size_t i = 0; i < locationVertices.size(); ++i) {
        auto wall = WallData::Make();
        // The remainder leads the last wall back to the first corner: four corners give the walls
        // 0-1, 1-2, 2-3 and 3-0.
        wall->SaveVerticesData(atCornerHeight(locationVertices[i]),
                               atCornerHeight(locationVertices[(i + 1) % locationVertices.size()]));
        walls.push_back(std::move(wall));
    }
    return LocationData::Make(std::move(walls), CeilingData::Make(), FloorData::Make());
}

static void Check(const LocationData& room) {
    const auto isWhole = [](const std::shared_ptr<WallData>& wall) {
        if (!wall || !wall->verticesData) return false;
        const auto& ends = *wall->verticesData;
        if (!ends.initialVertex || !ends.finalVertex) return false;
        // One sum tests all six coordinates, since a single infinite or NaN value makes it
        // non-finite.
        const Vector3 sum = ends.initialVertex->position + ends.finalVertex->position;
        return std::isfinite(sum.x + sum.y + sum.z);
    };
    if (room.WallData.size() < 3 || !std::all_of(room.WallData.begin(), room.WallData.end(), isWhole)) {
        throw std::invalid_argument("locationData.GetWallData()");
    }
    if (room.LocationType != LocationType::Interior && room.LocationType != LocationType::Exterior) {
        throw std::out_of_range("locationData.LocationType");
    }
}

Location& LocationDataBuilder::BuildLocation(const LocationData& locationData) {
    Check(locationData);
    const auto resources = StaticResources::Instance();
    Location& room = *StaticResources::Copy(*resources->m_locationInteriorEntityPrefab,
                                            WorldManager::Instance()->GetRoot())
                          .Get<Location>();
    const auto& walls = locationData.WallData;
    room.CreateWall(walls.front());
    // Leaves out the first and the last wall: of four, walls 1 and 2 are added here and wall 3
    // closes the outline. Check has made sure of at least three.
    for (size_t i = 1; i + 1 < walls.size(); ++i) room.ConcatWall(walls[i]);
    room.EncloseWalls(walls.back());
    room.CreateFloor(locationData.FloorData);
    room.CreateCeiling(locationData.CeilingData);
    // These objects arrive over later frames, so the steps below must not count on them being
    // there.
    room.Decorate(locationData.Object3dData);
    room.Decorate(locationData.LightObjectData);
    room.Decorate(locationData.VexaObject3dData);
    room.CompleteRoom();

    room.CheckIsLocationIsContainedByOther();
    room.GetEntityComponent<MergedEntityComponent>()->Merge();
    room.GetLocationBehaviour()->SeparateFacesWhenDivide();
    return room;
}

}  // namespace app
