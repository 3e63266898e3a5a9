// A project's picture, as a JPEG file.
#pragma once

#include "engine/host.h"

namespace app {

// What the main camera sees. Of a plan it shows the whole home, as large as it fits.
engine::Bytes TakeHomePicture(int width, int height);

}  // namespace app
