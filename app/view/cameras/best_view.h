// The first look into a room, as a photographer would take it: from a corner, across the furniture, towards the
// light.
#pragma once

#include <optional>

#include "app/view/cameras/camera_base_state.h"

namespace app {

class Location;

// Nothing where nobody can stand.
std::optional<CameraPositionAndRotation> FindBestView(const Location& room, float eyeHeight);

}  // namespace app
