// The root of a project file: rooms, what stands outside them, sun and sky.
#pragma once

#include "app/home/records/location_data.h"
#include "engine/object/object.h"

namespace app {

class Location;
class ObjectEntity;
struct SceneData;

struct SliderRotation {
    float semiRadialSliderValue = 0;  // the sun's elevation
    float radialSliderValue = 0;      // its azimuth, without a sign

    ZELMORA_RECORD(SliderRotation, semiRadialSliderValue, radialSliderValue)
};

struct DirectionalLightData : Data {
    engine::OptionalText hdrToggleId;  // the sky's image
    int32_t lightMode = 0;             // the sun's preset
    SliderRotation sliderRotation;

    ZELMORA_DERIVED_RECORD(DirectionalLightData, Data, hdrToggleId, lightMode, sliderRotation)
};

struct SceneEntityData : Data {
    static constexpr float SHORTEST_WALL = 0.2f;  // in metres; opening a home takes out those up to it

    std::vector<std::shared_ptr<LocationData>> locationData;
    std::vector<std::shared_ptr<Object3dData>> object3dDataDetached;  // on no room's floor
    std::vector<std::shared_ptr<ObjectVexaData>> vexaCubeDataDetached;
    std::shared_ptr<DirectionalLightData> directionalLightData;

    // --- What the file that this was read from had besides; not stored as such ---
    std::vector<std::shared_ptr<LocationData>> damagedRooms;  // without an outline
    int damagedObjects = 0;                                   // left out

    static std::shared_ptr<SceneEntityData> Make();

    // --- Filled from the scene, also with what can't be shown there. What it holds already is replaced ---
    void SetLocationData(const std::vector<engine::Ref<Location>>& rooms);
    void SetObject3dDataDetached(const std::vector<engine::Ref<ObjectEntity>>& objects);

    // --- Prepared for opening ---
    void CleanLocationData();                               // takes out the short walls
    void TransferOldSceneData(const SceneData& sceneData);  // into a new record

    ZELMORA_DERIVED_RECORD(SceneEntityData, Data, locationData, object3dDataDetached, vexaCubeDataDetached,
                           directionalLightData)
};

}  // namespace app
