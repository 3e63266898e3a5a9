// Takes the noise out of a picture and leaves what surfaces show.
#pragma once

#include "cloud/rendering/exposure.h"

namespace cloud::rendering {

struct Denoised {
    std::vector<Vector3> light;  // of each pixel
    std::vector<float> noise;    // what is left of it, as a share of the light
};

Denoised Denoise(const Photograph& picture, int threads);

}  // namespace cloud::rendering
