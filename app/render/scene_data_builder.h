// Makes of the home what the render service reads.
#pragma once

#include "app/render/render_options_data.h"

namespace app {

// What one picture is ordered with.
struct RenderOrder {
    std::string name;
    RenderImageType imageType = RenderImageType::imageView;
    RenderResolution resolution;
    int32_t samplingLevel = 0;
};

class SceneDataBuilder {
public:
    static CyclesRenderSceneData GenerateSceneData(const RenderOrder& order);
    static RenderSceneTree GetSceneNodeTree(RenderImageType imageType = RenderImageType::imageView) {
        return {RenderSceneTreeBuilder::Build(imageType)};
    }
};

}  // namespace app
