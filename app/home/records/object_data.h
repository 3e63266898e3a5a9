// Placed objects: catalogue objects on floors and walls, lamps, and boxes of the user's own size.
#pragma once

#include "app/catalogue/records/object_vexa.h"
#include "app/home/records/data.h"

namespace app {

struct LightData {
    int32_t type = 0;       // 0 spot, 1 directional, 2 point, 3 area, 4 disc
    float range = 0;        // in metres
    int32_t lightTemp = 0;  // 0 warm, 1 neutral, 2 cold
    int32_t mode = 0;       // 0 automatic, 1 each pixel, 2 each vertex
    float intensity = 0;
    bool turnStatus = false;  // it is on

    ZELMORA_RECORD(LightData, type, range, lightTemp, mode, intensity, turnStatus)
};

// --- On floors ---

struct Object3dData : Data {
    engine::OptionalText assetId;  // in the catalogue
    engine::Vector3 position;
    engine::Quaternion rotation;
    engine::Vector3 newDimensions;

    ZELMORA_DERIVED_RECORD(Object3dData, Data, assetId, position, rotation, newDimensions)
};

struct LightObject3dData : Object3dData {
    std::shared_ptr<LightData> lightData;

    ZELMORA_DERIVED_RECORD(LightObject3dData, Object3dData, lightData)
};

// --- On walls ---

struct wallDataObject : Data {
    engine::OptionalText objectId;  // in the catalogue
    engine::Vector3 position;
    engine::Quaternion rotation;
    engine::Vector3 newDimensions;  // in millimetres, of scalable doors and windows

    ZELMORA_DESCRIBE(wallDataObject, "wallDataObject") {
        fields.Extends<Data>();
        ZELMORA_FIELDS(objectId, position, rotation, newDimensions)
        fields.ReadAs(&ClassOf);
    }

private:
    // JSON doesn't name classes: a box is recognised by its "vexaType".
    static const engine::RecordClass* ClassOf(const nlohmann::ordered_json& object);
};

struct LightWallObject3dData : wallDataObject {
    std::shared_ptr<LightData> lightData;  // null for whatever is no lamp

    ZELMORA_DERIVED_RECORD(LightWallObject3dData, wallDataObject, lightData)
};

// --- Boxes of the user's own size ---

struct ShapeData {
    engine::Vector3 dimensions;  // width, height, length in metres
    bool isCeilingCube = false;
    float height = 0;          // of a box on a wall, above the floor
    bool isFrontFace = false;  // of the wall

    virtual ~ShapeData() = default;

    ZELMORA_RECORD(ShapeData, dimensions, isCeilingCube, height, isFrontFace)
};
struct CubeData : ShapeData {
    ZELMORA_DERIVED_RECORD(CubeData, ShapeData)
};
struct CubeWallData : ShapeData {
    ZELMORA_DERIVED_RECORD(CubeWallData, ShapeData)
};

struct ObjectVexaData : Data {      // on the floor or at the ceiling
    engine::OptionalText vexaType;  // the name of the box's class
    engine::Vector3 position;
    engine::Quaternion rotation;
    engine::OptionalText materialReference;
    std::shared_ptr<ObjectVexa> objectVexa;
    std::shared_ptr<ShapeData> shapeData;

    ZELMORA_DERIVED_RECORD(ObjectVexaData, Data, vexaType, position, rotation, materialReference, objectVexa,
                           shapeData)
};

struct VexaWallDataObject : wallDataObject {
    engine::OptionalText vexaType;
    engine::OptionalText materialReference;
    engine::Vector3 dimensions;
    float wallHeight = 0;
    std::shared_ptr<ObjectVexa> vexaData;
    std::shared_ptr<ShapeData> shapeData;
    bool isFrontFace = false;

    ZELMORA_DERIVED_RECORD(VexaWallDataObject, wallDataObject, vexaType, materialReference, dimensions,
                           wallHeight, vexaData, shapeData, isFrontFace)
};

}  // namespace app
