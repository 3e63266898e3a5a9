#include "app/render/scene_data_builder.h"

#include "app/core/settings/configuration_installer.h"
#include "app/rooms/location_behaviour.h"
#include "app/scene/shell/floor_entity.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/light/directional_light_controller.h"
#include "app/world_manager.h"

namespace app {

// The camera stands in it. Outside the home it looks inside.
static LocationType GetRoomType() {
    const auto* floor = FloorEntity::Below(SceneCameraManager::mainCamera->pose.Position());
    return floor ? floor->GetLocationBehaviour()->GetLocationType() : LocationType::Interior;
}

CyclesRenderSceneData SceneDataBuilder::GenerateSceneData(const RenderOrder& order) {
    const auto& options = CyclesRenderOptionsData::Installed();
    const LightMode light = WorldManager::Instance()->m_dirLightController->GetLightMode();
    CyclesRenderSceneData scene;
    scene.environment = options.GetEnvironmentMode(light, GetRoomType()).CreateEnvironmentNode();
    scene.dependenciesType = options.dependenciesType;
    scene.axisSetup = options.axisSetup;
    scene.renderSettings = options.renderSettings;
    scene.renderSettings.renderResolution = order.resolution;
    scene.renderSettings.sl = order.samplingLevel;
    scene.previewRenderSettings = options.previewRenderSettings;
    for (CyclesRenderSettings* settings : {&scene.renderSettings, &scene.previewRenderSettings}) {
        settings->name = order.name;
        settings->watermark = ConfigurationInstaller::Instance().IsMurvale();
    }
    scene.sceneTree = GetSceneNodeTree(order.imageType);
    return scene;
}

}  // namespace app
