// How high objects are hung on walls, in metres above the floor.
#pragma once

namespace app {

class PlaceWallObjectMode {
public:
    // --- Of the object's bottom ---
    static constexpr float GetWindowHeight() { return 0.9f; }
    static constexpr float GetVerticalWindowHeight() { return 0.1f; }  // bay windows with shutters
    static constexpr float GetWallObjectsHeight() { return 1.8f; }
    static constexpr float GetDeskHeigth() { return 0.9f; }
    static constexpr float GetCurtainHeight() { return 0; }
    // --- Of its top ---
    static constexpr float GetDecorationHeight() { return 1.9f; }
    static constexpr float GetMirrorHeight() { return 1.9f; }
    static constexpr float GetEstorHeight() { return 2.5f; }
};

}  // namespace app
