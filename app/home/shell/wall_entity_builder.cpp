/*
 * Makes walls by copying the wall prefab under the world's root, and puts stored objects back on a
 * wall. A copy is initialised and coloured for its type before it gets its vertices, and the end
 * vertex may come later. Stored objects arrive in two lists, and the room keeps account of which
 * of them have been built.
 */
#include "app/home/shell/wall_entity_builder.h"

#include "app/home/objects/wall_object_3d_entity_builder.h"
#include "app/home/records/wall_data.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/wall_type_controller.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/static_resources.h"
#include "app/home/world_manager.h"
#include "app/ui/events/bar_events.h"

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
    if (endVertex) wall.SetEndVertex(*endVertex);
    return wall;
}

void WallEntityBuilder::InstantiateWallObjects(WallEntity& wallEntity, const WallData& wallData) {
    SceneLocationNode& room = *wallEntity.GetLocationBehaviour()->GetLocation()._sceneLocationNode;
    const auto build = [&](const auto& objects) {
        // The whole list counts as unbuilt before the first object is tried, so one that can't be
        // made is never marked as built, and the loop goes on with the next.
        room.AddUnbuilt(objects);
        for (const auto& object : objects) {
            if (WallObject3dEntityBuilder().InstantiateWallAsset3dById(wallEntity, object))
                room.SetBuilt(object);
        }
    };
    build(wallData.inWallObjects);
    build(wallData.inWallLightObjects);
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

}  // namespace app
