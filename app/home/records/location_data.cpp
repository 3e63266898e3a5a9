/*
 * Builds rooms with their default surfaces and files each thing put into a room under the list for
 * its kind. AddObject is the general way in: it tests the runtime type, passes products and boxes
 * to their setters and hangs wall objects on the nearest wall.
 */
#include "app/home/records/location_data.h"

#include <algorithm>

namespace app {

using engine::Vector3;

std::shared_ptr<CeilingData> CeilingData::Make() {
    auto data = New<CeilingData>();
    data->_defaultMaterials = InstalledDefaultMaterials();
    data->_ceilingMaterialData = MaterialData::Make(data->_defaultMaterials->ceilingMaterialId);
    return data;
}

// Empty when the record has no material, which readers take as the default one.
engine::OptionalText CeilingData::GetMaterialId() const {
    return _ceilingMaterialData ? _ceilingMaterialData->materialId : engine::OptionalText();
}

std::shared_ptr<FloorData> FloorData::Make() {
    auto data = New<FloorData>();
    data->_defaultMaterials = InstalledDefaultMaterials();
    data->_floorMaterial = MaterialData::Make(data->_defaultMaterials->floorMaterialId);
    return data;
}

engine::OptionalText FloorData::GetMaterialId() const {
    return _floorMaterial ? _floorMaterial->materialId : engine::OptionalText();
}

// The whole material record is replaced, so paint on the former material goes with it, while
// _defaultMaterials stays.
void FloorData::SetNewMaterialId(const std::string& materialId) {
    _floorMaterial = MaterialData::MakeChosen(materialId);
}

std::shared_ptr<LocationData> LocationData::Make() {
    // The app:: is needed because the members of the same names hide the types in here.
    return Make({}, app::CeilingData::Make(), app::FloorData::Make());
}

std::shared_ptr<LocationData> LocationData::Make(std::vector<std::shared_ptr<app::WallData>> walls,
                                                 std::shared_ptr<app::CeilingData> ceiling,
                                                 std::shared_ptr<app::FloorData> floor) {
    auto data = New<LocationData>();
    data->WallData = std::move(walls);
    data->CeilingData = std::move(ceiling);
    data->FloorData = std::move(floor);
    return data;
}

void LocationData::SetObject3dData(const std::shared_ptr<app::Object3dData>& object) {
    // The lamp test comes first, since a lamp is an Object3dData too and would otherwise end up
    // among the ordinary objects.
    if (auto lamp = std::dynamic_pointer_cast<LightObject3dData>(object)) {
        LightObjectData.push_back(std::move(lamp));
    } else {
        Object3dData.push_back(object);
    }
}

void LocationData::SetCubeObjectData(const std::shared_ptr<ObjectVexaData>& box) {
    if (box) VexaObject3dData.push_back(box);
}

static float DistanceTo(const WallData& wall, Vector3 place) {
    const Vector3 start = wall.GetInitialVertex(), way = wall.GetFinalVertex() - start;
    // The share of the way along the wall is held between its ends. For a wall from (0,0,0) to
    // (4,0,0) and a place at (7,0,4) it is 28 / 16 = 1.75, cut to 1, so the distance is taken from
    // (4,0,0) and comes to 5.
    const float along = std::clamp(Vector3::Dot(place - start, way) / Vector3::Dot(way, way), 0.0f, 1.0f);
    return Vector3::Distance(place, start + way * along);
}

void LocationData::AddObject(const std::shared_ptr<Data>& object) {
    if (const auto product = std::dynamic_pointer_cast<app::Object3dData>(object))
        return SetObject3dData(product);
    const auto onWall = std::dynamic_pointer_cast<wallDataObject>(object);
    // An object of no known kind becomes null in this cast and is then ignored.
    if (!onWall) return SetCubeObjectData(std::dynamic_pointer_cast<ObjectVexaData>(object));

    // Its wall may have been divided or joined since.
    app::WallData& wall =
        **std::min_element(WallData.begin(), WallData.end(), [&](const auto& a, const auto& b) {
            return DistanceTo(*a, onWall->position) < DistanceTo(*b, onWall->position);
        });
    if (const auto hung = std::dynamic_pointer_cast<LightWallObject3dData>(object)) {
        wall.inWallLightObjects.push_back(hung);
    } else {
        wall.inWallObjects.push_back(onWall);
    }
}

std::shared_ptr<app::WallData> LocationData::GetFirstWall() const {
    return WallData.empty() ? nullptr : WallData.front();
}

}  // namespace app
