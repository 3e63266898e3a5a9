// Textures as graphics chips read them: ETC2 blocks in a PVR container.
#pragma once

#include <string>

#include "cloud/picture.h"

namespace cloud {

// With all its smaller versions. Both sides must be powers of two, at least 4.
std::string WriteTexture(Picture picture);

}  // namespace cloud
