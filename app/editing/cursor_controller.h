// A symbol at the mouse that tells what it draws or carries. Fingers have none: they would hide it.
#pragma once

#include "app/editing/edition_base_state.h"
#include "engine/object/singleton.h"
#include "engine/ui/graphic.h"

namespace app {

class CursorController final : public engine::Singleton<CursorController> {
public:
    void SetCursor(const CursorSymbol& newSymbol);  // without a name: none
    bool IsShown() const { return cursorImage->IsActive(); }

    void OnCreated() override;
    void OnFrame() override;

private:
    CursorSymbol symbol;
    engine::Ref<engine::Icon> cursorImage;
};

}  // namespace app
