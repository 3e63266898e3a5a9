// Makes a photograph of light: exposure, white balance and a film's soft highlights.
#pragma once

#include "cloud/rendering/exposure.h"

namespace cloud::rendering {

// Colours as a screen shows them, as shares of its light; rows from the top. An exposure of 1 suits most
// rooms.
std::vector<Vector3> Develop(const Photograph& picture, std::vector<Vector3> light, float exposure);

}  // namespace cloud::rendering
