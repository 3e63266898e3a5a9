// The one document that the render service gets for a picture: settings, light from outside and the scene.
#pragma once

#include "app/core/settings/render_options.h"
#include "app/render/render_scene_tree.h"
#include "app/render/render_view.h"

namespace app {

struct CyclesRenderSettings {
    engine::Text name;
    bool watermark = false;
    float watermark_coverage = 0.2f;
    int32_t activeCamera = 0;
    app::RenderChannel renderChannel;
    app::RenderResolution renderResolution;
    int32_t sl = 0;  // sampling level

    ZELMORA_RECORD(CyclesRenderSettings, name, watermark, watermark_coverage, activeCamera, renderChannel,
                   renderResolution, sl)
};

struct CyclesRenderSceneData {
    CyclesRenderSettings renderSettings;
    CyclesRenderEnvironment environment;
    engine::Text dependenciesType;
    CyclesRenderSettings previewRenderSettings;
    engine::Text axisSetup;  // what the coordinates mean
    RenderSceneTree sceneTree;

    int32_t SamplingLevel() const { return renderSettings.sl; }
    const app::RenderResolution& RenderResolution() const { return renderSettings.renderResolution; }
    // Also of panoramas: it is the camera's lens that tells.
    RenderImageType ImageType() const { return RenderImageType::imageView; }

    ZELMORA_DESCRIBE(CyclesRenderSceneData, "CyclesRenderSceneData") {
        ZELMORA_FIELDS(renderSettings, environment, dependenciesType, previewRenderSettings, axisSetup,
                       sceneTree)
        fields.AddProperty("SamplingLevel", &CyclesRenderSceneData::SamplingLevel);
        fields.AddProperty("RenderResolution", &CyclesRenderSceneData::RenderResolution);
        fields.AddProperty("ImageType", &CyclesRenderSceneData::ImageType);
    }
};

}  // namespace app
