// Notices what the selected object on a floor runs into.
#pragma once

#include "engine/object/singleton.h"

namespace app {

class ObjectEntity;

class ObjectCollisionController final : public engine::Singleton<ObjectCollisionController> {
public:
    void SetCollisionsToObject(ObjectEntity&) {}
    void HideCollider() {}
    bool CanPlace() const { return true; }                        // on a floor, and in no wall
    ObjectEntity* GetCollidingObject() const { return nullptr; }  // the furniture that it touches
};

}  // namespace app
