// The base of what is placed in rooms: furniture, doors, lamps, boxes of the user's own size.
#pragma once

#include "app/scene/entity.h"

namespace app {

class ObjectEntity : public Entity {};

}  // namespace app
