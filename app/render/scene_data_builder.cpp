#include "app/render/scene_data_builder.h"

#include "app/catalogue/assets/compression_helper.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/shell/floor_entity.h"
#include "app/render/panel/render_reticule_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/scene_writing.h"
#include "app/view/scenery.h"

namespace app {

// The camera stands in it. Outside the home it looks inside.
static LocationType GetRoomType() {
    const auto* floor = FloorEntity::Below(SceneCameraManager::mainCamera->pose.Position());
    return floor ? floor->GetLocationBehaviour()->GetLocationType() : LocationType::Interior;
}

std::shared_ptr<RenderSceneDataBase> SceneDataBuilder::GenerateSceneData(const RenderOrder& order) {
    const EngineOptionsData& options = EngineOptionsData::Installed();
    const LightMode light = Scenery::Instance().m_dirLightController->GetLightMode();
    const auto environment = options.GetEnvironmentMode(light, GetRoomType()).CreateEnvironmentNode();
    auto scene = options.CreateRenderSceneData(order, environment);
    scene->SetName(order.name);
    scene->SetSceneTreeRootNode(RenderSceneTreeBuilder::BuildView(order.imageType));
    auto& camera = dynamic_cast<RenderCameraGroupNode&>(*scene->sceneTree.root->children.front());
    if (order.imageType == RenderImageType::imageView)
        RenderReticuleController::Aim(camera, order.resolution);
    return scene;
}

static engine::Routine Pack(std::shared_ptr<RenderSceneDataBase> scene,
                            engine::Promise<engine::Bytes> packed) {
    engine::Bytes json;
    co_await WriteInPieces(scene, scene->sceneTree, engine::Nulls::Skip, json);
    CompressionHelper::CompressGz(json, [packed](engine::Bytes bytes) { packed.Resolve(std::move(bytes)); });
}

engine::Promise<engine::Bytes> SceneDataBuilder::PackSceneData(const RenderOrder& order) {
    engine::Promise<engine::Bytes> packed;
    try {
        order.scene->SetName(order.name);
        engine::Routines::Start(Pack(order.scene, packed));
    } catch (const std::exception& error) {
        packed.Reject(error.what());
    }
    return packed;
}

}  // namespace app
