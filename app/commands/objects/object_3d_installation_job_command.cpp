/*
 * Creates the chosen product at the stored position through the entity builder, then announces it
 * as instanced and hands the new entity back to the caller.
 */
#include "app/commands/objects/object_3d_installation_job_command.h"

#include "app/home/objects/object_3d_entity.h"
#include "app/home/objects/object_3d_entity_builder.h"
#include "app/home/scene_events.h"

namespace app {

Entity& Object3dInstallationJobCommand::InstantiateAndPlaceEntity() {
    Entity& object = Object3dEntityBuilder().InstantiateAsset3dEntity(_selectedObjectJson, _position, {});
    SceneEvents::Trigger_AssetInstanced({_selectedObjectJson});
    return object;
}

}  // namespace app
