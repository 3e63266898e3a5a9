// A wall between two corners, with its materials, its mouldings and the objects on it.
#pragma once

#include <optional>

#include "app/home/records/molding_data.h"
#include "app/home/records/object_data.h"
#include "app/home/rooms/wall_type.h"

namespace app {

struct VertData : Data {
    engine::Vector3 position;
    std::vector<engine::OptionalText> idAttachedWalls, idAttachedRooms;  // of older files

    static std::shared_ptr<VertData> Make(engine::Vector3 position);

    ZELMORA_DERIVED_RECORD(VertData, Data, position, idAttachedWalls, idAttachedRooms)
};

struct VerticesData {
    std::shared_ptr<VertData> initialVertex, finalVertex;

    float GetVerticesLenght() const;

    ZELMORA_RECORD(VerticesData, initialVertex, finalVertex)
};

struct WallData : Data {
    // --- Of older files, which name corners and materials by id ---
    engine::OptionalText idStartVertex, idEndVertex, idAttachedRoom0, idAttachedRoom1;
    engine::Array<engine::OptionalText> idMaterials;  // front, back, frame
    engine::Array<std::shared_ptr<MaterialData>> materials;
    std::optional<std::vector<std::shared_ptr<wallDataObject>>> InWallObjects;
    std::optional<std::vector<std::shared_ptr<LightWallObject3dData>>> WallObjects;
    std::shared_ptr<MoldingData> baseboard0, baseboard1, ceilingCornice0, ceilingCornice1;

    // --- Of all files ---
    WallType wallType = WallType::Default;
    std::shared_ptr<DefaultMaterials> _defaultMaterials;
    std::shared_ptr<VerticesData> verticesData;
    std::shared_ptr<MaterialData> frontMaterial, backMaterial, frameMaterial;
    std::shared_ptr<MoldingEntityData> _moldingEntityData;
    std::vector<std::shared_ptr<wallDataObject>> inWallObjects;  // cut an opening; besides, boxes of own size
    std::vector<std::shared_ptr<LightWallObject3dData>> inWallLightObjects;  // hang on a face
    bool isHideWall = false;
    float height = 0;  // 0: as high as its type

    static std::shared_ptr<WallData> Make();

    const std::shared_ptr<MoldingEntityData>& moldingEntityData();  // made when there is none
    void SetFrontMaterialId(const std::string& materialId);
    void SetBackMaterialId(const std::string& materialId);
    void SetFrameMaterialId(const std::string& materialId);
    // Of both baseboards, and of the front cornice; what is missing stays missing.
    void SetBaseBoardId(MoldingsId moldingId);
    void EnableBaseBoardMaterial(bool automatic);
    void SetCeilingCorniceId(MoldingsId moldingId);
    void EnableCeilingCorniceMaterial(bool automatic);

    void SaveVerticesData(std::shared_ptr<VertData> start, std::shared_ptr<VertData> end);
    engine::Vector3 GetInitialVertex() const;
    engine::Vector3 GetFinalVertex() const;
    float GetWallLenght() const;
    void SwapVertices();

    ZELMORA_DESCRIBE(WallData, "WallData") {
        fields.Extends<Data>();
        ZELMORA_FIELDS(idStartVertex, idEndVertex, idAttachedRoom0, idAttachedRoom1, idMaterials, materials,
                       InWallObjects, WallObjects, baseboard0, baseboard1, ceilingCornice0, ceilingCornice1,
                       wallType)
        fields.AddToGraph("_defaultMaterials", &WallData::_defaultMaterials);
        ZELMORA_FIELDS(verticesData, frontMaterial, backMaterial, frameMaterial)
        fields.AddToGraph("_moldingEntityData", &WallData::_moldingEntityData);
        ZELMORA_FIELDS(inWallObjects, inWallLightObjects, isHideWall, height)
        fields.AddProperty("moldingEntityData", &WallData::_moldingEntityData);
    }
};

}  // namespace app
