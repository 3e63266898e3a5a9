// The finish options of a paint.
#pragma once

namespace app {

enum class TogglePaintOption { none, normal, roughness, hasAlbedo };

}  // namespace app
