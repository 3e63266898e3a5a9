// Objects that come into the scene and leave it.
#pragma once

#include "app/catalogue/catalogue_fwd.h"
#include "app/core/hub_event.h"
#include "engine/object/object.h"

namespace app {

class Entity;

namespace SceneEvents {

HUB_EVENT(AssetInstanced, (const ObjectJsonList& objectJson));  // these were placed
HUB_EVENT(AssetDeleted, (engine::Ref<Entity> entity));  // is being removed; none: nothing is selected now
HUB_EVENT(RotateWallAsset, ());                         // flip the selected one

}  // namespace SceneEvents

}  // namespace app
