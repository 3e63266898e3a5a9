// Lets people look at a finished render: at a flat one in a popup, at a panorama from inside.
#pragma once

#include <memory>

#include "engine/graphics/texture.h"

namespace app {

struct RenderButtonJson;

// Opens at once and can be left at any time; the picture follows.
void ShowRender(const std::shared_ptr<RenderButtonJson>& render);
// The same with a picture that is there already.
void ShowRender(const std::shared_ptr<RenderButtonJson>& render,
                const engine::Shared<engine::Texture>& picture);

}  // namespace app
