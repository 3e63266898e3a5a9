// What a press in the scene means: picking, building or placing. Without such modes, nothing is ever
// selected.
#pragma once

#include "engine/object/singleton.h"

namespace app {

class EditionManager : public engine::Singleton<EditionManager> {
public:
    void SetIdleState() {}  // back to picking
    void CleanPlaneElementsSelected() {}
    void DeselectSelectedObject() {}
};

}  // namespace app
