// Objects that come into the scene and leave it.
#pragma once

#include "app/catalogue/catalogue_fwd.h"
#include "app/core/hub_event.h"
#include "engine/object/object.h"

namespace app {

class Entity;
class WallEntity;

namespace SceneEvents {

// What people can do with it is added now; copies of a template have it from there.
HUB_EVENT(EntityMade, (Entity & entity));
HUB_EVENT(WallChanged, (WallEntity & wall));                    // in its looks: it may have to fade anew
HUB_EVENT(AssetInstanced, (const ObjectJsonList& objectJson));  // these were placed, or are back
HUB_EVENT(ProductAdded, (const ObjectJson& product));           // by hand
HUB_EVENT(ProductRemoved, (const ObjectJson& product));
HUB_EVENT(EntitySelected, (Entity & entity));           // until the selection is cleared
HUB_EVENT(AssetDeleted, (engine::Ref<Entity> entity));  // is being removed; none: nothing is selected now
HUB_EVENT(RotateWallAsset, ());                         // flip the selected one

}  // namespace SceneEvents

}  // namespace app
