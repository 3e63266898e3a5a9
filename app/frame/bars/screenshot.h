// A picture of the home as it is seen now, to share.
#pragma once

namespace app {

void ShareScreenshot();

}  // namespace app
