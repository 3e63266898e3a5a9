// The zoom buttons of the camera bar.
#pragma once

namespace app {

enum class ZoomMode { ZoomIn, ZoomOut };

}  // namespace app
