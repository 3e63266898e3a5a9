// The strips of extra options below the inspector and the material panels.
#pragma once

namespace app {

enum class ExtraPanelType {
    LampIlumination = 0,
    ConstructiveElementRotation = 1,
    WallMaterial = 2,
    FloorMaterial = 3,
    None = 4,
    WallBaseboard = 5,
    WallCeilingCornice = 6,
};

}  // namespace app
