// What stands in every scene, before there is a home: ground, grid, sun and camera.
#pragma once

namespace app {

class SceneCameraManager;

// Also names them where others look for them. Seen from above at first.
SceneCameraManager& MakeScenery();

}  // namespace app
