// Saves and opens projects. There is no saving yet, so it only knows whether there is something to save.
#pragma once

namespace app {

class SaveAndLoadManager {
public:
    static inline bool projectHasChanges = false;
};

}  // namespace app
