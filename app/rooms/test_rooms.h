// Rooms for tests, in an application without a screen.
#pragma once

#include "app/catalogue/test_catalogue.h"
#include "app/core/world_manager.h"
#include "app/projects/location_data.h"
#include "app/rooms/location.h"
#include "app/rooms/location_behaviour.h"
#include "app/rooms/location_data_builder.h"
#include "app/scene/scene_picks.h"
#include "headless/application.h"

namespace app::test {

struct Home {
    TestServer server;
    headless::Application application;

    Home() { WorldManager::Instance()->CreateSceneHierarchy(); }

    static Location& Build(const std::vector<engine::Vector3>& corners) {
        return LocationDataBuilder::BuildLocation(*LocationDataBuilder::CreateLocationData(corners));
    }
    // From its corner nearest to the origin on, clockwise: left wall, far wall, right wall, near wall.
    static Location& Rectangle(float x, float z, float width, float depth) {
        return Build({{x, 0, z}, {x, 0, z + depth}, {x + width, 0, z + depth}, {x + width, 0, z}});
    }
    static const SceneHierarchyIterator& Scene() { return *WorldManager::Instance()->hierarchyIterator; }
};

inline WallEntity& WallOf(const Location& room, int index) {
    return *room.GetLocationGraph().GetWallsInSequence().at(index);
}

}  // namespace app::test
