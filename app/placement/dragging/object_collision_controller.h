// Tells whether an object may stand on its floor where it is, and shows it by the selection's colour.
#pragma once

#include "engine/object/singleton.h"

namespace app {

class ObjectEntity;

class ObjectCollisionController final : public engine::Singleton<ObjectCollisionController> {
public:
    // In no wall, and above a floor.
    bool CanPlace(const ObjectEntity& object) const;
    // Decoration may be anywhere.
    void SetColorPlaceHolder(const ObjectEntity& object) const;
};

}  // namespace app
