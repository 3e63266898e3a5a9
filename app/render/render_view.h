// What the view adds to the scene that the render service gets: camera, sky, sun and lamps.
#pragma once

#include "app/render/render_node.h"

namespace app {

struct RenderCameraGroupNode : RenderGroupNode {
    float focalLength = 0;  // in metres

    using RenderGroupNode::RenderGroupNode;
};

struct RenderHdrData {
    std::string hdrId;  // of the sky
    float hdrAmbientIntensity = 1, hdrReflectionsIntensity = 1;
};

struct LocationAndTimeDirectional {
    engine::Vector3 direction;  // towards the sun
    std::string locationType = "direction";
};

struct RenderLightSettings : RenderLight {
    float intensity = 0;
};

}  // namespace app
