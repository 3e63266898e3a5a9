// What "apply to all" is meant for.
#pragma once

namespace app {

enum class ApplyAllType { Wall, Floor, None };

}  // namespace app
