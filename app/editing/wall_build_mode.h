// Construction mode: the plan with the lengths of all walls and the areas of all rooms. And the measures that
// rooms are built with, in metres.
#pragma once

#include "app/editing/edition_base_state.h"

namespace app {

class WallBuildMode final : public EditionBaseState {
public:
    static inline float buildHeight = 3.2f;                      // of walls between rooms
    static inline float buildExteriorHeight = 1.0f;              // of low walls, as around a terrace
    static constexpr float GetWidth() { return 0.1f; }           // how thick walls are
    static constexpr float GetVertexHeight() { return 0.215f; }  // of corners above the floor

    // Takes the heights from the installed settings. Without any they stay: rooms need walls.
    static void SetBuildConfiguration();

    CursorSymbol Cursor() const override { return CursorSymbol::Pencil(); }
    void Start() override;
    void Update() override;
    bool Escape() override;
    void End() override;

private:
    void LookAtHome();
};

}  // namespace app
