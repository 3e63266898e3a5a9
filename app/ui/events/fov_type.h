// The field-of-view buttons of the walk view.
#pragma once

namespace app {

enum class FovType { FOV_05x, FOV_1x, FOV_2x };

}  // namespace app
