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
};

class SceneDataBuilder {
public:
    // As the edition's render engine reads it.
    static std::shared_ptr<RenderSceneDataBase> GenerateSceneData(const RenderOrder& order);
    // The same as the service reads it: the home as it stands now, packed within the next frames. Rejected
    // when it can't be described.
    static engine::Promise<engine::Bytes> PackSceneData(const RenderOrder& order);
};

}  // namespace app
