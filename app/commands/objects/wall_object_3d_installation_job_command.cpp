#include "app/commands/objects/wall_object_3d_installation_job_command.h"

#include "app/commerce/stock_control_factory.h"
#include "app/rooms/wall_assets.h"
#include "app/scene/objects/wall_object_3d_entity.h"
#include "app/scene/objects/wall_object_3d_entity_builder.h"
#include "app/scene/scene_events.h"
#include "app/scene/shell/wall_entity.h"

namespace app {

Entity& WallObject3dInstallationJobCommand::InstantiateAndPlaceEntity() {
    WallObject3dEntity& object = WallObject3dEntityBuilder().InstantiateAsset3dEntity(
        _selectedObjectJson, _place.position, _place.rotation, *_place.wall);
    _place.wall->GetWallAssets().AddObjectToWall(object);
    if (IsForSale(*_selectedObjectJson)) SceneEvents::Trigger_AssetInstanced({_selectedObjectJson});
    return object;
}

}  // namespace app
