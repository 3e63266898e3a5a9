// The root of older project files, which are converted when they are opened: corners, walls and objects lie
// side by side and name one another by id.
#pragma once

#include "app/home/records/scene_entity_data.h"

namespace app {

struct RoomMaterialData : MaterialData {
    ZELMORA_DERIVED_RECORD(RoomMaterialData, MaterialData)
};

struct RoomData : Data {
    std::vector<engine::OptionalText> vertexIdList, wallIdList, disjointedWallIdList;
    engine::OptionalText materialRefName;  // of the floor
    std::shared_ptr<RoomMaterialData> material;

    ZELMORA_DERIVED_RECORD(RoomData, Data, vertexIdList, wallIdList, disjointedWallIdList, materialRefName,
                           material)
};

struct SceneData {
    std::vector<std::shared_ptr<VertData>> m_vertexData;
    std::vector<std::shared_ptr<WallData>> m_WallsData;
    std::vector<std::shared_ptr<RoomData>> m_RoomsData;
    std::vector<std::shared_ptr<Object3dData>> m_asset3dData;
    std::vector<std::shared_ptr<LightObject3dData>> m_light3dData;
    std::vector<std::shared_ptr<ObjectVexaData>> m_vexaObject3dData;
    std::shared_ptr<DirectionalLightData> m_directionalLightData;

    virtual ~SceneData() = default;

    ZELMORA_RECORD(SceneData, m_vertexData, m_WallsData, m_RoomsData, m_asset3dData, m_light3dData,
                   m_vexaObject3dData, m_directionalLightData)
};

}  // namespace app
