// What a render is asked for.
#pragma once

#include "app/core/settings/remote_configuration.h"
#include "app/core/settings/settings_sections.h"

namespace app {

struct RenderResolution {
    int32_t width = 0, height = 0;

    ZELMORA_RECORD(RenderResolution, width, height)
};

struct RenderChannel {
    bool enabled = false;
    int32_t depth = 0;  // bits
    engine::OptionalText extension;

    ZELMORA_RECORD(RenderChannel, enabled, depth, extension)
};

struct RenderOptions : ConfigurationSection {
    engine::OptionalText name, projectId, renderImage;
    RenderResolution renderResolution;
    int32_t samplingLevel = 0;

    ZELMORA_DESCRIBE(RenderOptions, "Serialization.ZelmoraSettings.RenderOptions.RenderOptions") {
        fields.Extends<ConfigurationSection>();
        ZELMORA_FIELDS(name, projectId, renderImage, renderResolution, samplingLevel)
    }
};

struct VorlaneRenderOptions : RenderOptions {
    engine::OptionalText lens;
    RenderChannel channel, denoiserChannel;
    engine::OptionalText illuminationLayerType, backgroundLayerType, environmentEnvType, vexaAxisSetup;

    ZELMORA_DESCRIBE(VorlaneRenderOptions,
                     "Serialization.ZelmoraSettings.RenderOptions.VorlaneRenderOptions") {
        fields.Extends<RenderOptions>();
        ZELMORA_FIELDS(lens, channel, denoiserChannel, illuminationLayerType, backgroundLayerType,
                       environmentEnvType, vexaAxisSetup)
    }
};

// The edition's render options, as its system data delivers them: read as those of app/render/, for the path
// tracer unless their "engine" is "Vorlane".
struct RenderOptionsData : IRemoteConfiguration {
    ZELMORA_DESCRIBE(RenderOptionsData, "RenderOptionsData");
};

}  // namespace app
