// The readable copy of a stored project, for those who can't read project files: its record, and the home as
// the render service gets it.
#pragma once

#include "app/net/records/scene_low_json.h"
#include "app/view/render_scene_tree.h"
#include "engine/time/routine.h"

namespace app {

struct SceneDataReadableJson {
    SceneLowJSon sceneLowJson;
    RenderSceneTree sceneTree;

    ZELMORA_DESCRIBE(SceneDataReadableJson, "AssetsJson.SceneDataReadableJson") {
        ZELMORA_FIELDS(sceneLowJson, sceneTree)
    }
};

// Ends in any case. Nobody needs to know when it fails: the next save brings a new copy.
engine::Routine UploadReadableSceneJson(SceneDataReadableJson copy);

}  // namespace app
