// The colour temperatures of a lamp.
#pragma once

namespace app {

enum class LightTemp { Warm, Neutral, Cold };

}  // namespace app
