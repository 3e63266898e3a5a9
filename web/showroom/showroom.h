#pragma once

#include "engine/math/shapes.h"

namespace showroom {

void MakeRoom();
void MakeControls();
void OpenHome();  // the demo home, as the editor shows it
void MakeHomeControls();
// What the panel of controls leaves of the screen, in shares of it.
engine::Rect RoomBesideControls();

}  // namespace showroom
