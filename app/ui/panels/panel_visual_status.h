// Whether a panel container can be seen, or is just sliding.
#pragma once

namespace app {

enum class PanelVisualStatus { CLOSED, OPEN, ANIMATING };

}  // namespace app
