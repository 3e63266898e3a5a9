// The application as its hosts see it.
#pragma once

namespace app {

// Fills the scene of a new engine; everything else then happens in its frames.
void Start();

}  // namespace app
