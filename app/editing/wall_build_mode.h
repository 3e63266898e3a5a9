// Construction mode: the plan with the lengths of all walls and the areas of all rooms.
#pragma once

#include "app/editing/edition_base_state.h"

namespace app {

class WallBuildMode final : public EditionBaseState {
public:
    CursorSymbol Cursor() const override { return CursorSymbol::Pencil(); }
    void Start() override;
    void Update() override;
    bool Escape() override;
    void End() override;

private:
    void LookAtHome();
};

}  // namespace app
