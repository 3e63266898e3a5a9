#include "app/editing/cursor_controller.h"

#include "app/ui/layers.h"
#include "engine/host.h"
#include "engine/input/input.h"
#include "engine/ui/build.h"
#include "engine/ui/interface.h"

namespace app {

using engine::Input;

void CursorController::OnCreated() {
    cursorImage = engine::build::Symbol(engine::Canvas::Make("Cursor", Layers::CURSOR), "")
                      .Tint(engine::Theme::Current().ink)
                      .Hidden();
    cursorImage->SetCatchesPointer(false);
}

void CursorController::SetCursor(const CursorSymbol& newSymbol) {
    if (std::string_view(newSymbol.icon) == symbol.icon) return;
    symbol = newSymbol;
    cursorImage->SetName(symbol.icon);
    cursorImage->Element().SetSize({symbol.size, symbol.size});
}

void CursorController::OnFrame() {
    const bool isShown = *symbol.icon && Input::IsByMouse() && !engine::Interface::IsPointerOver();
    if (cursorImage->Owner().IsActiveSelf() != isShown) {
        cursorImage->Owner().SetActive(isShown);
        engine::Host::Current().device.ShowPointer(!isShown);
    }
    if (isShown) cursorImage->Element().SetScreenPosition(Input::PointerPosition() + symbol.offset);
}

}  // namespace app
