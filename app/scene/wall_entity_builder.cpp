/*
 * Makes walls by copying the wall prefab under the world's root, and puts stored objects back on a
 * wall. The overload with corners builds on the plain one, so each wall is initialised and
 * coloured by its type before a corner is attached.
 */
#include "app/scene/wall_entity_builder.h"

#include "app/core/static_resources.h"
#include "app/core/ui_events.h"
#include "app/core/world_manager.h"
#include "app/projects/wall_data.h"
#include "app/rooms/wall_type_controller.h"
#include "app/scene/vertex_entity.h"
#include "app/scene/wall_entity.h"
#include "app/scene/wall_object_3d_entity_builder.h"

namespace app {

WallEntity& WallEntityBuilder::InstantiateWallEntity() {
    const auto& prefab = *StaticResources::Instance()->m_WallEntityPrefab;
    auto& wall = *StaticResources::Copy(prefab, WorldManager::Instance()->GetRoot()).Get<WallEntity>();
    wall.Initialise();
    WallTypeController::SetWallTypeColor(wall);
    return wall;
}

WallEntity& WallEntityBuilder::InstantiateWallEntity(VertexEntity& startVertex, VertexEntity* endVertex) {
    WallEntity& wall = InstantiateWallEntity();
    wall.SetStartVertex(startVertex);
    // Without an end the wall counts as still being drawn, and IsWallCompleted answers false.
    if (endVertex) wall.SetEndVertex(*endVertex);
    return wall;
}

void WallEntityBuilder::InstantiateWallObjects(WallEntity& wallEntity, const WallData& wallData) {
    WallObject3dEntityBuilder objects;
    for (const auto& object : wallData.inWallObjects) objects.InstantiateWallAsset3dById(wallEntity, object);
    for (const auto& object : wallData.inWallLightObjects)
        objects.InstantiateWallAsset3dById(wallEntity, object);
    // Once after both lists, not for each object.
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

}  // namespace app
