// Lets people look at a finished render: at a flat one in a popup, at a panorama from inside.
#pragma once

#include <memory>

#include "engine/graphics/texture.h"

namespace app {

struct RenderButtonJson;

// Opens at once and can be left at any time; the picture follows, and the way to its project.
void ShowRender(const std::shared_ptr<RenderButtonJson>& render);
// The same for those who are working on its project. There may be a picture already.
void ShowRenderOfOpenProject(const std::shared_ptr<RenderButtonJson>& render,
                             const engine::Shared<engine::Texture>& picture = nullptr);

}  // namespace app
