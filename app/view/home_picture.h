// A project's picture, as a JPEG file.
#pragma once

#include "engine/host.h"
#include "engine/time/routine.h"

namespace app {

// What the main camera sees. A home that is seen as a whole fills it.
engine::Bytes TakeHomePicture(int width, int height);

// The same, of a large home a part in each frame: what nobody has looked at yet takes the browser a while.
engine::Routine TakeHomePictureInParts(int width, int height, engine::Bytes& file);

}  // namespace app
