// Makes of the home what the render service reads.
#pragma once

#include "app/render/render_options_data.h"
#include "engine/host.h"
#include "engine/time/promise.h"

namespace app {

// What one picture is ordered with.
struct RenderOrder {
    std::string name = {};
    RenderImageType imageType = RenderImageType::imageView;
    RenderResolution resolution = {};
    int32_t samplingLevel = 0;
    // The home as people saw it when they ordered the picture. Its name is typed later, with a keyboard that
    // may leave little of the window.
    std::shared_ptr<RenderSceneDataBase> scene = {};
    bool lacksLightOrObjects = false;
};

class SceneDataBuilder {
public:
    // The home as it stands now, as the edition's render engine reads it.
    static std::shared_ptr<RenderSceneDataBase> GenerateSceneData(const RenderOrder& order);
    // The order's scene as the service reads it, packed within the next frames. Its nodes are used up by it.
    static engine::Promise<engine::Bytes> PackSceneData(const RenderOrder& order);
};

}  // namespace app
