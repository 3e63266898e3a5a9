// An object of the catalogue that stands on a floor.
#pragma once

#include "app/scene/object_entity.h"

namespace app {

class Object3dEntity : public ObjectEntity {};

}  // namespace app
