// How much to scale a picture for the image element that shows it.
#pragma once

#include <algorithm>

#include "engine/math/vector.h"

namespace app {

class ImageHelper {
public:
    // So that all of it is seen.
    static float GetAspectRatioToFitInImage(float width, float height, engine::Vector2 image) {
        return std::min(image.x / width, image.y / height);
    }
    // So that it covers the element.
    static float GetAspectRatioToFitInImageInverse(float width, float height, engine::Vector2 image) {
        return std::max(image.x / width, image.y / height);
    }
};

}  // namespace app
