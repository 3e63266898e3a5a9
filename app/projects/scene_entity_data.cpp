#include "app/projects/scene_entity_data.h"

namespace app {

std::shared_ptr<SceneEntityData> SceneEntityData::Make() {
    auto data = New<SceneEntityData>();
    data->directionalLightData = New<DirectionalLightData>();
    return data;
}

}  // namespace app
