#include "app/commands/wall_transformation_initialiser.h"

#include "app/home/reference_list.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/merged_entity_component.h"
#include "app/home/tree/scene_picks.h"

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
