// Whether the next choice is for this surface alone, or for all like it.
#pragma once

#include "engine/object/scene_object.h"

namespace app {

void AddApplyAllMaterialToggle(engine::SceneObject& place);

}  // namespace app
