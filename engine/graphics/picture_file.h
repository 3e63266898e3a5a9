// PNG and JPEG files, and the pixels in them: red, green, blue and opacity, a byte each, from the lower left.
#pragma once

#include <optional>

#include "engine/host.h"

namespace engine {

struct PictureSize {
    int width = 0, height = 0;
};

// The size that a file says it has; nothing when it is no PNG or JPEG, or one that ends too early, or when
// its pixels would take more than 256 MB. `fault` then says why. The pixels themselves aren't looked at.
std::optional<PictureSize> MeasurePicture(const Bytes& file, std::string& fault);

std::optional<Picture> DecodePicture(const Bytes& file);  // nothing when its pixels are damaged
Bytes EncodePng(int width, int height, const Bytes& pixels);
Bytes EncodeJpeg(int width, int height, const Bytes& pixels, int quality);  // on black where it's transparent
// Averages what comes together. Colours are mixed as light is, numbers as they are.
Bytes ResizePicture(int width, int height, const Bytes& pixels, PictureSize wanted, bool linear);

}  // namespace engine
