// The two angles of the sun that the lighting panel has sliders for.
#pragma once

namespace app {

enum class DirLightRotationType { Horizontal, Vertical };

}  // namespace app
