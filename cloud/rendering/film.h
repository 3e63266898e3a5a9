// Makes a photograph of light: exposure, white balance and a film's soft highlights.
#pragma once

#include "cloud/rendering/exposure.h"

namespace cloud::rendering {

// Colours as a screen shows them, as shares of its light; rows from the top.
std::vector<Vector3> Develop(const Photograph& picture, std::vector<Vector3> light, const Home& home);

}  // namespace cloud::rendering
