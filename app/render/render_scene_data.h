// The one document that the render service gets for a picture: settings, light from outside and the scene.
// Each of the two render engines has a form of its own.
#pragma once

#include "app/core/settings/render_options.h"
#include "app/home/render_nodes/render_view.h"
#include "app/view/render_scene_tree.h"

namespace app {

// --- Settings ---

struct SettingsNode {
    int32_t activeCamera = 0;
    app::RenderChannel renderChannel;
    app::RenderResolution renderResolution;
    int32_t sl = 0;  // sampling level

    ZELMORA_RECORD(SettingsNode, activeCamera, renderChannel, renderResolution, sl)
};

struct CyclesRenderSettings : SettingsNode {
    engine::OptionalText name;
    bool watermark = false;
    float watermark_coverage = 0.2f;

    ZELMORA_DERIVED_RECORD(CyclesRenderSettings, SettingsNode, name, watermark, watermark_coverage)
};

struct RenderSettings : SettingsNode {
    app::RenderChannel denoiserChannel;
    float burn = 0, denoiserKc1 = 0.45f, denoiserKc2 = 0.45f, denoiserKf = 0.25f, denoiserKc4 = 0.45f;
    int32_t denoiserWindowRadius = 10, whitepoint = 6500;
    float gamma = 2.2f, tint = 0;
    bool dosharpness = true;
    float sharpness = 60;

    ZELMORA_DERIVED_RECORD(RenderSettings, SettingsNode, denoiserChannel, burn, denoiserKc1, denoiserKc2,
                           denoiserKf, denoiserKc4, denoiserWindowRadius, whitepoint, gamma, tint,
                           dosharpness, sharpness)
};

// --- Documents ---

struct RenderSceneDataBase {
    engine::OptionalText axisSetup;  // what the coordinates mean
    RenderSceneTree sceneTree;

    virtual ~RenderSceneDataBase() = default;
    virtual const SettingsNode& Settings() const = 0;
    virtual void SetName(const std::string&) {}  // not every engine asks for the picture's
    virtual void SetSceneTreeRootNode(std::shared_ptr<RenderGroupNode> root) {
        sceneTree.root = std::move(root);
    }

    int32_t SamplingLevel() const { return Settings().sl; }
    const app::RenderResolution& RenderResolution() const { return Settings().renderResolution; }
    // Also of panoramas: it is the camera's lens that tells.
    RenderImageType ImageType() const { return RenderImageType::imageView; }

    ZELMORA_DESCRIBE(RenderSceneDataBase, "RenderSceneDataBase") {
        ZELMORA_FIELDS(axisSetup, sceneTree)
        fields.AddProperty("SamplingLevel", &RenderSceneDataBase::SamplingLevel);
        fields.AddProperty("RenderResolution", &RenderSceneDataBase::RenderResolution);
        fields.AddProperty("ImageType", &RenderSceneDataBase::ImageType);
    }
};

// For the path tracer.
struct CyclesRenderSceneData : RenderSceneDataBase {
    CyclesRenderSettings renderSettings;
    CyclesRenderEnvironment environment;
    engine::OptionalText dependenciesType;
    CyclesRenderSettings previewRenderSettings;

    const SettingsNode& Settings() const override { return renderSettings; }
    void SetName(const std::string& name) override {
        renderSettings.name = previewRenderSettings.name = name;
    }

    ZELMORA_DERIVED_RECORD(CyclesRenderSceneData, RenderSceneDataBase, renderSettings, environment,
                           dependenciesType, previewRenderSettings)
};

// For the second engine, which brings out a picture's colours by itself.
struct VorlaneRenderSceneData : RenderSceneDataBase {
    RenderSettings renderSettings;
    RenderEnvironment environment;

    const SettingsNode& Settings() const override { return renderSettings; }
    void SetSceneTreeRootNode(std::shared_ptr<RenderGroupNode> root) override;  // with a camera of its own

    ZELMORA_DERIVED_RECORD(VorlaneRenderSceneData, RenderSceneDataBase, renderSettings, environment)
};

}  // namespace app
