// What stands in every scene, before there is a home: ground, grid, sun and camera.
#pragma once

#include "app/core/service.h"

namespace app {

class DirectionalLightController;
class FovCameraController;
class LampLightController;
class SceneCameraManager;
class SkyboxController;
class WallTransparencyController;

// Who steers how the home is seen.
class Scenery : public Service<Scenery> {
public:
    engine::Ref<WallTransparencyController> m_wallTransparencyController;
    engine::Ref<SkyboxController> m_skyboxController;
    engine::Ref<FovCameraController> m_fovCameraController;
    engine::Ref<DirectionalLightController> m_dirLightController;
    engine::Ref<LampLightController> lampLightController;
};

// Also names them where others look for them. Seen from above at first.
SceneCameraManager& MakeScenery();

}  // namespace app
