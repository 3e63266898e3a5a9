// Where people who walk through the home can stand and go.
#pragma once

#include <optional>

#include "app/view/cameras/camera_base_state.h"

namespace app {

class WalkingRoom {
public:
    // On a floor, clear of walls and of furniture that stands against them.
    static bool CanStand(engine::Vector3 eye);
    // Walls, windows and the furniture against them stop people. Doors between rooms don't, nor does
    // furniture in the middle of a room: nobody shall get stuck behind a chair.
    static bool CanGo(engine::Vector3 eye, engine::Vector3 direction);
    // The wanted place if somebody can stand there, or else the one from which a room is seen best.
    static std::optional<CameraPositionAndRotation> FindPlace(const CameraPositionAndRotation& wanted);
};

}  // namespace app
