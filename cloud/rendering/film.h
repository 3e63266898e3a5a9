// Makes a photograph of light: exposure, white balance and a film's soft highlights.
#pragma once

#include "cloud/rendering/exposure.h"

namespace cloud::rendering {

// Colours as a screen shows them, as shares of its light; rows from the top.
std::vector<Vector3> Develop(const Photograph& picture, std::vector<Vector3> light, const Home& home);
// The light that the film shows in this colour, or comes closest to it with, before its exposure.
Vector3 LightOf(Vector3 color);

}  // namespace cloud::rendering
