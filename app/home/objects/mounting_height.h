// How high things are hung on walls, in metres above the floor.
#pragma once

namespace app {

struct ObjectJson;
struct ObjectVexa;

struct MountingHeight {
    // --- Of a thing's bottom ---
    static constexpr float GetWindowHeight() { return 0.9f; }
    static constexpr float GetVerticalWindowHeight() { return 0.1f; }  // bay windows with shutters
    static constexpr float GetWallObjectsHeight() { return 1.8f; }
    static constexpr float GetDeskHeigth() { return 0.9f; }
    static constexpr float GetCurtainHeight() { return 0; }
    // --- Of its top ---
    static constexpr float GetDecorationHeight() { return 1.9f; }
    static constexpr float GetMirrorHeight() { return 1.9f; }
    static constexpr float GetEstorHeight() { return 2.5f; }

    float bottom = 0;
    bool fits = true;  // the wall is high enough

    // As people hang this kind of thing; lower where the wall ends too soon.
    static MountingHeight Of(const ObjectJson& product, float wallHeight);
    static MountingHeight Of(const ObjectVexa& box, float wallHeight);  // half way up
};

}  // namespace app
