// What the view adds to the scene that the render service gets: the camera, and light from outside.
#pragma once

#include "app/home/render_nodes/render_node.h"

namespace app {

// Lengths in metres.
struct RenderCameraGroupNode : RenderGroupNode {
    float focalLength = 0.024f;
    engine::OptionalText lens;  // "Pinhole", or "Spherical" for panoramas
    float filmWidth = 0, filmHeight = 0;

    explicit RenderCameraGroupNode(const engine::SceneObject& camera) : RenderGroupNode(camera, "Camera") {}

    ZELMORA_DERIVED_RECORD(RenderCameraGroupNode, RenderGroupNode, focalLength, lens, filmWidth, filmHeight)
};

// Of the second engine, which has the settings of a photographer's camera.
struct VorlaneRenderCameraGroupNode : RenderCameraGroupNode {
    engine::OptionalText exposure = "brightInterior";  // or "darkInterior", "custom"
    int32_t iso = 0;
    float shutter = 0;

    explicit VorlaneRenderCameraGroupNode(const RenderCameraGroupNode& camera)
        : RenderCameraGroupNode(camera) {}

    ZELMORA_DERIVED_RECORD(VorlaneRenderCameraGroupNode, RenderCameraGroupNode, exposure, iso, shutter)
};

// --- The sky ---

struct RenderHdrData {
    std::string hdrId;  // of the sky
    float hdrAmbientIntensity = 1, hdrReflectionsIntensity = 1;
};

struct RenderIblBackgroundLayer {
    engine::OptionalText hdrId, iblLayerType = "HDRImage";
    engine::Vector3 iblOffset;  // x: the sky's rotation in degrees
    float iblLayerIntensity = 0;

    ZELMORA_RECORD(RenderIblBackgroundLayer, hdrId, iblLayerType, iblOffset, iblLayerIntensity)
};

struct RenderIblIluminationLayer {
    engine::OptionalText iblLayerType = "activeSky";

    ZELMORA_RECORD(RenderIblIluminationLayer, iblLayerType)
};

struct RenderIBL {
    RenderIblBackgroundLayer iblBackgroundLayer;
    RenderIblIluminationLayer iblIluminationLayer;
    float iblIntensity = 0;

    ZELMORA_RECORD(RenderIBL, iblBackgroundLayer, iblIluminationLayer, iblIntensity)
};

// --- The sun ---

struct LocationAndTimeDirectional {
    engine::Vector3 direction;  // towards the sun
    engine::OptionalText locationType = "direction";

    ZELMORA_RECORD(LocationAndTimeDirectional, direction, locationType)
};

struct RenderSunTemperature {
    float sunTemperature = 3500;
    float sunPower = 0;
    engine::OptionalText sunType = "physical";  // or "disabled"

    ZELMORA_RECORD(RenderSunTemperature, sunTemperature, sunPower, sunType)
};

// --- All of it ---

struct RenderEnvironment {
    engine::OptionalText envType = "ImageBased";  // or "None"
    RenderIBL ibl;
    LocationAndTimeDirectional locationAndTime;
    RenderSunTemperature sun;

    ZELMORA_RECORD(RenderEnvironment, envType, ibl, locationAndTime, sun)
};

// Of the path tracer, which is told how to develop the picture.
struct CyclesRenderEnvironment : RenderEnvironment {
    float filmExposure = 0.5f;
    engine::OptionalText colorLook = "mediumHighContrast";

    ZELMORA_DERIVED_RECORD(CyclesRenderEnvironment, RenderEnvironment, filmExposure, colorLook)
};

}  // namespace app
