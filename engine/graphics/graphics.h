// Tells the display, once a frame, what has changed in the scene.
#pragma once

#include <cstdint>

#include "engine/host.h"

namespace engine {

class Graphics {
public:
    static void Draw();
    static void Reset();  // for a new display, which knows nothing yet

    // What a camera sees now, with all changes up to this moment.
    static Picture Capture(const CommandBuffer& camera, int width, int height);

    // Holds bytes that a command names until the display has read them.
    static const Bytes& KeepUntilTold(Bytes bytes);

private:
    static void Collect();
};

}  // namespace engine
