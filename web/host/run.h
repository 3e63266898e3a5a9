// Runs an application in the page that has loaded it.
#pragma once

namespace web {

// Returns at once; the page then asks for one frame after another. `start` fills the scene before the first.
void Run(void (*start)());

}  // namespace web
