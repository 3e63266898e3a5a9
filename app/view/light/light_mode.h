// The light of the sky.
#pragma once

namespace app {

enum class LightMode { dawn, sunny, cloudy, sunset, night, defaultMode };

}  // namespace app
