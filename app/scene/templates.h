// What corners, walls and mouldings are copied from: inactive objects with all their parts.
#pragma once

namespace engine {
class SceneObject;
}

namespace app {

engine::SceneObject& MakeVertexTemplate(engine::SceneObject& parent);
engine::SceneObject& MakeWallTemplate(engine::SceneObject& parent);
engine::SceneObject& MakeMoldingTemplate(engine::SceneObject& parent);

}  // namespace app
