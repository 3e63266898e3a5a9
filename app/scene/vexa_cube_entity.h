// A box of the user's own size on a floor or at a ceiling.
#pragma once

#include "app/scene/object_entity.h"

namespace app {

class VexaCubeEntity : public ObjectEntity {};

}  // namespace app
