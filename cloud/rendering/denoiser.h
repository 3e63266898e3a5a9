// Takes the noise out of a picture and leaves what surfaces show.
#pragma once

#include "cloud/rendering/exposure.h"

namespace cloud::rendering {

// The light of each pixel.
std::vector<Vector3> Denoise(const Photograph& picture, int threads);

}  // namespace cloud::rendering
