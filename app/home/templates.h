// What corners, walls and mouldings are copied from: inactive objects with all their parts.
#pragma once

#include "engine/math/color.h"

namespace engine {
class SceneObject;
}

namespace app {

engine::SceneObject& MakeVertexTemplate(engine::SceneObject& parent);
engine::SceneObject& MakeWallTemplate(engine::SceneObject& parent);
engine::SceneObject& MakeMoldingTemplate(engine::SceneObject& parent);

engine::Color WallSectionColor();  // where walls are cut, but for the plan

}  // namespace app
