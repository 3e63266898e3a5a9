// A product in the scene to be rendered: the render service knows its model by its catalogue id.
#pragma once

#include "app/render/render_node.h"

namespace app {

struct RenderObjectNode : RenderNodeBase {
    std::string objectId;
    std::shared_ptr<RenderEmissiveMaterial> material;  // of lamps only
};

}  // namespace app
