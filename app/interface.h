// The interface as a whole.
#pragma once

namespace app {

// Puts it over the scene, in the layout that suits the screen. To be called before anything asks for
// settings.
void MakeInterface();

}  // namespace app
