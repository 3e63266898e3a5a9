// The measures that rooms are built with, in metres.
#pragma once

namespace app {

struct BuildMeasures {
    static inline float buildHeight = 3.2f;                      // of walls between rooms
    static inline float buildExteriorHeight = 1.0f;              // of low walls, as around a terrace
    static constexpr float GetWidth() { return 0.1f; }           // how thick walls are
    static constexpr float GetVertexHeight() { return 0.215f; }  // of corners above the floor

    // --- What hangs on walls, doors and windows included ---
    // So far from a corner they may begin at the earliest: there the face of the next wall stands.
    static constexpr float GetCornerRadius() { return GetWidth() / 2; }
    static constexpr float GetTopGap() { return 0.05f; }  // left between them and the top of their wall

    // Takes the heights from the installed settings. Without any they stay: rooms need walls.
    static void SetBuildConfiguration();
};

}  // namespace app
