/*
 * Checks that moving colliders, querying them and advancing physics stop allocating once their
 * buffers have grown. The same sixty rounds run twice, and only the second run is measured.
 */
#include <gtest/gtest.h>

#include <array>

#include "engine/allocations.h"
#include "engine/object/scene.h"
#include "engine/physics/box_collider.h"
#include "engine/physics/mesh_collider.h"
#include "engine/physics/physics.h"
#include "engine/physics/sphere_collider.h"

namespace engine {
namespace {

TEST(PhysicsAllocationTest, QueriesMovesAndStepsAllocateNothing) {
    std::vector<SceneObject*> objects;
    const auto mesh = Mesh::Sphere();
    for (int i = 0; i < 60; ++i) {
        SceneObject& object = Scene::Create("one");
        if (i % 3 == 0) object.Add<MeshCollider>(mesh);
        if (i % 3 == 1) object.Add<BoxCollider>().SetTrigger(i % 2 == 0);
        if (i % 3 == 2) object.Add<SphereCollider>();
        objects.push_back(&object);
    }
    std::array<Hit, 10> hits;
    std::array<Collider*, 10> found;
    size_t results = 0;
    const auto ask = [&](int round) {
        for (int i = 0; i < 60; ++i) {
            // 7 and 60 share no factor, so each round gives the sixty objects sixty different
            // places. Object 1 goes from place 7, at x 4.2 and z 0, to place 8, at x 0 and z 1.
            const int place = (i * 7 + round) % 60;
            objects[i]->pose.SetPosition(
                {static_cast<float>(place % 8) * 0.6f, 0, static_cast<float>(place / 8)});
        }
        const OrientedBox box{{-3, 0, 2}, {0.2f, 0.3f, 0.4f}, Quaternion::Euler(0, 30, 0)};
        results += Physics::RaycastAll({{-3, 0.1f, 2}, Vector3::Right()}, hits).size();
        results += Physics::BoxCastAll(box, Vector3::Right(), hits).size();
        results += Physics::OverlapBox({{2, 0, 2}, {1, 1, 1}, {}}, found).size();
        results += Physics::OverlapCapsule({0, 0, 0}, {3, 0, 3}, 0.3f, found).size();
        Physics::Advance(0.02f);
    };
    for (int round = 0; round < 60; ++round) ask(round);  // buffers grow to what they need
    const size_t before = allocations;
    for (int round = 0; round < 60; ++round) ask(round);
    EXPECT_EQ(allocations, before);
    // Makes sure that the queries really found something, as empty answers would prove little.
    EXPECT_GT(results, 1000u);
    // There is no fixture here to end the scene.
    Scene::End();
}

}  // namespace
}  // namespace engine
