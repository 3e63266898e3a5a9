// How high a wall is: as high as the rooms, or low as those of a terrace. Stored in projects by number.
#pragma once

namespace app {

enum class WallType { Default = 0, Exterior = 1 };
constexpr const char* RecordName(WallType) {
    return "WallType";
}

}  // namespace app
