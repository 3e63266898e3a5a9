// Widens the view around the home until all of it can be seen.
#pragma once

#include "engine/object/scene_object.h"

namespace app {

class FovCameraController final : public engine::Component {
public:
    static constexpr float cameraHeightStep = 2;  // metres a frame

    // --- Frame by frame: the camera rises ---
    void CalculateOrbitCameraZoom(engine::SceneObject& camera);

    // --- At once: the pose that a camera must step back to, that way ---
    engine::Matrix4 CalculateOrbitZoomOutRoom(engine::Matrix4 worldMatrix,
                                              const engine::Matrix4& cameraProjectionMatrix,
                                              engine::Vector3 back) const;

private:
    engine::Routine RiseOverHome(engine::Ref<engine::SceneObject> camera);
};

}  // namespace app
