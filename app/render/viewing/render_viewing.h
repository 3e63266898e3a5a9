// Lets people look at a finished render: at a flat one in a popup, at a panorama from inside.
#pragma once

#include <memory>

namespace app {

struct RenderButtonJson;

// Opens at once and can be left at any time; the picture follows.
void ShowRender(const std::shared_ptr<RenderButtonJson>& render);

}  // namespace app
