// The engine's showroom: a room with everything that can be drawn, and every control in every state.
#include "web/host/run.h"
#include "web/showroom/showroom.h"

int main() {
    web::Run([] {
        showroom::MakeRoom();
        showroom::MakeControls();
    });
}
