// The engine's showroom: a room with everything that can be drawn, and every control in every state. The
// address /showroom?home shows the demo home instead, see home.cpp.
#include <emscripten.h>

#include "web/host/run.h"
#include "web/showroom/showroom.h"

EM_JS(int, IsHomeWanted, (), { return new URLSearchParams(location.search).has("home"); })

int main() {
    web::Run([] {
        if (IsHomeWanted()) return showroom::OpenHome();
        showroom::MakeRoom();
        showroom::MakeControls();
    });
}
