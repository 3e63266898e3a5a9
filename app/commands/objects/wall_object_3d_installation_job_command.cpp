/*
 * Builds a product at its stored place on a wall, then enters it among that wall's assets and
 * hands it back.
 */
#include "app/commands/objects/wall_object_3d_installation_job_command.h"

#include "app/catalogue/records/object_json.h"
#include "app/home/objects/wall_object_3d_entity.h"
#include "app/home/objects/wall_object_3d_entity_builder.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/scene_events.h"
#include "app/home/shell/wall_entity.h"

namespace app {

Entity& WallObject3dInstallationJobCommand::InstantiateAndPlaceEntity() {
    WallObject3dEntity& object = WallObject3dEntityBuilder().InstantiateAsset3dEntity(
        _selectedObjectJson, _place.position, _place.rotation, *_place.wall);
    _place.wall->GetWallAssets().AddObjectToWall(object);
    // A product that isn't for sale is placed all the same, but nobody is told of it.
    if (_selectedObjectJson->IsForSale()) SceneEvents::Trigger_AssetInstanced({_selectedObjectJson});
    return object;
}

}  // namespace app
