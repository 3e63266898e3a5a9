// The first look at a home from outside: as low as it can be while every room but the smallest shows at least
// half of its floor, if possible turned as in the plan, and from where the home fills the picture best.
#pragma once

#include "app/view/cameras/camera_base_state.h"

namespace app {

CameraPositionAndRotation FindFirstLook();

}  // namespace app
