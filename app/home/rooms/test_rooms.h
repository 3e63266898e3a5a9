// Rooms for tests, in an application without a screen.
#pragma once

#include "app/catalogue/test_catalogue.h"
#include "app/editing/edition_manager.h"
#include "app/home/objects/wall_object_3d_entity_builder.h"
#include "app/home/records/location_data.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/location_data_builder.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/tree/scene_picks.h"
#include "app/home/world_manager.h"
#include "headless/application.h"

namespace app::test {

// One per test, made before anything is built. The server is constructed first and destroyed last,
// as members go in order of declaration, and both members stand before the body of the constructor
// uses the managers.
struct Home {
    TestServer server;
    headless::Application application;

    Home() {
        // Has to come before anything is built, or the first entities would miss what it gives
        // them.
        EditionManager::Instance();  // gives what is built its abilities
        WorldManager::Instance()->CreateSceneHierarchy();
    }

    static Location& Build(const std::vector<engine::Vector3>& corners) {
        return LocationDataBuilder::BuildLocation(*LocationDataBuilder::CreateLocationData(corners));
    }
    // Its walls: left, far, right, near.
    static Location& Rectangle(float x, float z, float width, float depth) {
        // Width goes along x and depth along z. Rectangle(0, 0, 4, 3) leads from (0, 0) to (0, 3),
        // (4, 3) and (4, 0), so the wall with index 1 runs from (0, 3) to (4, 3).
        return Build({{x, 0, z}, {x, 0, z + depth}, {x + width, 0, z + depth}, {x + width, 0, z}});
    }
    static const SceneHierarchyIterator& Scene() { return *WorldManager::Instance()->hierarchyIterator; }
};

template <class T>
std::vector<T*> Entities(const EntityWalk<T>& walk) {
    std::vector<T*> entities;
    // Addresses, not copies: they are good only as long as the entities live.
    for (T& one : walk) entities.push_back(&one);
    return entities;
}

// Of a size in millimetres.
inline std::shared_ptr<ObjectJson> Product(const char* subType, float length, float height, float width) {
    auto product = std::make_shared<ObjectJson>();
    product->_id = subType;
    product->filters.subType = {subType};
    product->info.dimensions =
        product->info.newDimensions = {.height = height, .length = length, .width = width};
    return product;
}

// On the front face; its wall takes it.
inline WallObject3dEntity& Hang(const std::shared_ptr<ObjectJson>& product, WallEntity& wall,
                                engine::Vector3 position) {
    // Looking along the normal of the wall is what makes AddObjectToWall count the object as being
    // on the front face.
    auto& object = WallObject3dEntityBuilder().InstantiateAsset3dEntity(
        product, position, engine::Quaternion::LookRotation(wall.GetWallNormal()), wall);
    wall.GetWallAssets().AddObjectToWall(object);
    return object;
}

// Of all triangles, as seen from where they look. Only right when none overlap.
inline float SurfaceOf(const engine::Mesh& mesh) {
    const auto &corners = mesh.Vertices(), &normals = mesh.Normals();
    const auto& triangles = mesh.Triangles();
    float area = 0;
    for (size_t i = 0; i < triangles.size(); i += 3) {
        const engine::Vector3 a = corners[triangles[i]];
        const engine::Vector3 b = corners[triangles[i + 1]], c = corners[triangles[i + 2]];
        // Half the cross product is the area: sides of 4 and 3 at a right angle give 12 / 2 = 6. A
        // triangle wound against its normal counts as negative, so wrong winding shows as too
        // small a sum.
        area += engine::Vector3::Dot(engine::Vector3::Cross(b - a, c - a), normals[triangles[i]]) / 2;
    }
    return area;
}

inline WallEntity& WallOf(const Location& room, int index) {
    // An index beyond the last wall throws instead of reading past the end.
    return *room.GetLocationGraph().GetWallsInSequence().at(index);
}

}  // namespace app::test
