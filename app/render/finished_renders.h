// The pictures that people have had made, as lists show them.
#pragma once

#include "app/net/records/render_button_json.h"
#include "app/projects/project_scene_loader.h"

namespace app {

using RenderRecord = std::shared_ptr<RenderButtonJson>;
using RenderRecords = std::vector<RenderRecord>;

// The user's own or the team's, the newest first. The loading overlay is up until an answer is there; a
// rejection's reason is for the user.
engine::Promise<RenderRecords> LoadRenders(ProjectList list);

}  // namespace app
