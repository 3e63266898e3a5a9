#include "app/commands/wall_transformation_initialiser.h"

#include "app/rooms/location.h"
#include "app/rooms/location_behaviour.h"
#include "app/rooms/merged_entity_component.h"
#include "app/scene/reference_list.h"
#include "app/scene/tree/scene_picks.h"
#include "app/world_manager.h"

namespace app {

void WallTransformationInitialiser::GetAllAdjacentLocationsOf(const Entity& currentEntity) {
    AttachedLocations = {currentEntity.GetLocationBehaviour()};
    const auto addPeersOf = [this](const Entity& entity) {
        for (const auto& peer : entity.GetEntityComponent<MergedEntityComponent>()->GetEntities()) {
            if (peer) AddOnce(AttachedLocations, peer->GetEntityAttached()->GetLocationBehaviour());
        }
    };
    const Location& location = currentEntity.GetLocationBehaviour()->GetLocation();
    for (const WallEntity& wall : location._sceneLocationNode->Walls()) {
        addPeersOf(wall);
        addPeersOf(*wall.m_startVertex);
        addPeersOf(*wall.m_endVertex);
    }
}

}  // namespace app
