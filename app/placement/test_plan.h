// Outlines for tests.
#pragma once

#include "app/placement/floor_plan.h"

namespace app::test {

// Its walls: left, far, right, near. Its corners: near left, far left, far right, near right.
inline std::vector<engine::Vector3> Rectangle(float x, float z, float width, float depth) {
    return {{x, 0, z}, {x, 0, z + depth}, {x + width, 0, z + depth}, {x + width, 0, z}};
}

// A metre and a half high, and as thick as the wall.
inline WallObjectOutline OnWall(int wall, WallAssetTypes type, float middle, float width) {
    return {wall, type, {middle, 0.75f, 0}, {width / 2, 0.75f, 0.05f}};
}

}  // namespace app::test
