// The idle mode: a tap selects what lies under it.
#pragma once

#include "app/editing/edition_base_state.h"
#include "engine/object/scene_object.h"

namespace app {

class Entity;

class PickerMode final : public EditionBaseState, public engine::Object {
public:
    // Clears the selection with all that shows it; the second also closes what has opened for it.
    void DeselectAllObjects() {}
    void DeselectAllAndCloseMenus() {}
    void DeselectPlaneObjects() {}      // before the camera leaves the plan
    void Pick(engine::SceneObject&) {}  // as a tap on it would

    void Start() override {}
    void End() override {}
};

}  // namespace app
