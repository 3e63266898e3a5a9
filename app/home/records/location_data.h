// A room: its walls in the order of the outline, its floor and ceiling, and what stands in it.
#pragma once

#include "app/home/records/wall_data.h"
#include "app/home/rooms/location_type.h"

namespace app {

struct CeilingData : Data {
    std::shared_ptr<DefaultMaterials> _defaultMaterials;
    std::shared_ptr<MaterialData> _ceilingMaterialData;

    static std::shared_ptr<CeilingData> Make();
    engine::OptionalText GetMaterialId() const;

    ZELMORA_DERIVED_RECORD(CeilingData, Data, _defaultMaterials, _ceilingMaterialData)
};

struct FloorData : Data {
    std::shared_ptr<MaterialData> _floorMaterial;
    std::shared_ptr<DefaultMaterials> _defaultMaterials;

    static std::shared_ptr<FloorData> Make();
    engine::OptionalText GetMaterialId() const;
    void SetNewMaterialId(const std::string& materialId);

    ZELMORA_DERIVED_RECORD(FloorData, Data, _floorMaterial, _defaultMaterials)
};

struct LocationData : Data {
    std::vector<std::shared_ptr<app::WallData>> WallData;
    std::shared_ptr<app::CeilingData> CeilingData;
    std::shared_ptr<app::FloorData> FloorData;
    std::vector<std::shared_ptr<app::Object3dData>> Object3dData;
    std::vector<std::shared_ptr<LightObject3dData>> LightObjectData;
    std::vector<std::shared_ptr<ObjectVexaData>> VexaObject3dData;
    app::LocationType LocationType = app::LocationType::Interior;

    static std::shared_ptr<LocationData> Make();  // without walls
    static std::shared_ptr<LocationData> Make(std::vector<std::shared_ptr<app::WallData>> walls,
                                              std::shared_ptr<app::CeilingData> ceiling,
                                              std::shared_ptr<app::FloorData> floor);

    void SetObject3dData(const std::shared_ptr<app::Object3dData>& object);  // lamps go to their own list
    void SetCubeObjectData(const std::shared_ptr<ObjectVexaData>& box);      // none is ignored
    void AddObject(const std::shared_ptr<Data>& object);  // of any kind; one on a wall goes to the nearest
    std::shared_ptr<app::WallData> GetFirstWall() const;  // null without walls

    ZELMORA_DERIVED_RECORD(LocationData, Data, WallData, CeilingData, FloorData, Object3dData,
                           LightObjectData, VexaObject3dData, LocationType)
};

}  // namespace app
