// The root of a project file: rooms, what stands outside them, sun and sky.
#pragma once

#include "app/projects/location_data.h"

namespace app {

struct SliderRotation {
    float semiRadialSliderValue = 0;  // the sun's elevation
    float radialSliderValue = 0;      // its azimuth, without a sign

    ZELMORA_RECORD(SliderRotation, semiRadialSliderValue, radialSliderValue)
};

struct DirectionalLightData : Data {
    engine::Text hdrToggleId;  // the sky's image
    int32_t lightMode = 0;     // the sun's preset
    SliderRotation sliderRotation;

    ZELMORA_DERIVED_RECORD(DirectionalLightData, Data, hdrToggleId, lightMode, sliderRotation)
};

struct SceneEntityData : Data {
    std::vector<std::shared_ptr<LocationData>> locationData;
    std::vector<std::shared_ptr<Object3dData>> object3dDataDetached;  // on no room's floor
    std::vector<std::shared_ptr<ObjectVexaData>> vexaCubeDataDetached;
    std::shared_ptr<DirectionalLightData> directionalLightData;

    static std::shared_ptr<SceneEntityData> Make();

    ZELMORA_DERIVED_RECORD(SceneEntityData, Data, locationData, object3dDataDetached, vexaCubeDataDetached,
                           directionalLightData)
};

}  // namespace app
