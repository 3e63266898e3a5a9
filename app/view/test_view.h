// An empty scene with its camera, for tests.
#pragma once

#include "app/editing/edition_manager.h"
#include "app/home/world_manager.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/scenery.h"
#include "engine/graphics/camera.h"
#include "headless/robot.h"

namespace app {

struct TestView {
    headless::Application application{[] {
        EditionManager::Instance();  // gives what is built its abilities
        WorldManager::Instance()->CreateSceneHierarchy();
        MakeScenery();
    }};
    headless::Robot user{application};
    SceneCameraManager& manager = *SceneCameraManager::mainCamera->Get<SceneCameraManager>();
    engine::Camera& camera = *manager.Get<engine::Camera>();

    TestView() { application.Frames(); }
};

}  // namespace app
