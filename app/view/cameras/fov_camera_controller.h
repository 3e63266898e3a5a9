// Tells where a camera has to stand to see the whole home.
#pragma once

#include <vector>

#include "engine/math/matrix.h"
#include "engine/object/component.h"

namespace app {

class FovCameraController final : public engine::Component {
public:
    static constexpr float cameraHeightStep = 2;  // metres

    // How far back from a place, that way, a camera with this direction and lens has to step.
    engine::Vector3 CalculateOrbitZoomOutRoom(engine::Vector3 place, engine::Vector3 back,
                                              engine::Quaternion rotation, const engine::Matrix4& lens) const;
    static std::vector<engine::Vector3> WallEnds();  // foot and top of those that lie farthest out
    // As near as it gets, with the home in the middle of the picture.
    engine::Vector3 NearestPlace(engine::Quaternion rotation, const engine::Matrix4& lens,
                                 std::vector<engine::Vector3> wallEnds = WallEnds()) const;
};

}  // namespace app
