// The buttons beside what is selected in the plan: remove it, divide it, hide it.
#pragma once

#include "engine/object/singleton.h"

namespace app {

class Entity;

class EntityPopupSceneButtonsController final : public engine::Singleton<EntityPopupSceneButtonsController> {
public:
    void ShowEntityPopup(Entity&) {}
    void ShowEntityPopup() {}  // again, for the same entity
    void CloseEntityPopup() {}
};

}  // namespace app
