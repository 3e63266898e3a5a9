// The profiles of baseboards and cornices.
#pragma once

#include "app/rooms/moldings_id.h"

namespace engine {
class SceneObject;
}

namespace app {

class MoldingPrefabs {
public:
    // An inactive piece, a metre long along its x axis. There is none for `none`, which throws.
    static const engine::SceneObject& Get(MoldingsId moldingId);
};

}  // namespace app
