/*
 * Checks the spatial queries in two ways. A playground of one hundred random colliders keeps
 * changing, and between the changes rays, sweeps and overlaps must agree with a plain search over
 * shapes that are rebuilt from what the colliders tell about themselves. Small scenes with numbers
 * worked out by hand cover what random ones seldom meet: exact touching, mirrored floors with
 * holes, buffers that are too small, hooks, and numbers that are not finite. The fixture resets
 * the physics before each test and ends the scene after it, so that no test depends on another.
 */
#include "engine/physics/physics.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <random>

#include "engine/graphics/mesh_renderer.h"
#include "engine/object/scene.h"
#include "engine/physics/box_collider.h"
#include "engine/physics/convex_hull.h"
#include "engine/physics/mesh_collider.h"
#include "engine/physics/plain_search.h"
#include "engine/physics/sphere_collider.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class PhysicsTest : public testing::Test {
protected:
    // The time that is due and the simulation switch are shared by the whole program and would
    // otherwise carry over from the test before.
    PhysicsTest() { Physics::Reset(); }
    ~PhysicsTest() override { Scene::End(); }
};

// A home of random things that changes all the time.
class Playground {
public:
    explicit Playground(unsigned seed) : random(seed) {
        // The kind follows from the number, so there are 25 each of boxes, spheres, convex
        // cylinders and open surfaces.
        for (int i = 0; i < 100; ++i) things.push_back(Make(i));
    }

    float Number(float low, float high) { return std::uniform_real_distribution(low, high)(random); }
    int Choice(int count) { return std::uniform_int_distribution(0, count - 1)(random); }
    Vector3 Place(float reach) {
        // Braces are evaluated from left to right, so the three draws reach x, y and z in a fixed
        // order.
        return {Number(-reach, reach), Number(-reach, reach), Number(-reach, reach)};
    }
    Quaternion Turn() { return Quaternion::Euler(Place(180)); }
    Vector3 Direction() {
        // Often along an axis, as in a home.
        const Vector3 axes[] = {Vector3::Up(), Vector3::Down(), Vector3::Left(), Vector3::Forward()};
        return Choice(3) == 0 ? axes[Choice(4)] : Turn() * Vector3::Forward();
    }

    // Makes one random change to one collider, its object, its mesh or the shared parent. The
    // queries that follow must notice it without being told. Two of the nine draws give a new
    // pose, the commonest change.
    void Change() {
        Collider& one = *things[Choice(static_cast<int>(things.size()))];
        SceneObject& object = one.Owner();
        auto* withMesh = dynamic_cast<MeshCollider*>(&one);
        switch (Choice(9)) {
            case 0:
                // Four draws in five switch the object on, so the playground does not run empty
                // over many rounds.
                return object.SetActive(Choice(5) > 0);
            case 1:
                return one.SetEnabled(Choice(5) > 0);
            case 2:
                return object.SetLayer(Choice(3));
            case 3:
                // Tries all pairings of parent and pose. Under the mirroring parent even a plain
                // shape gets a negative determinant.
                return object.SetParent(Choice(2) ? nullptr : &Mirror(),
                                        Choice(2) ? Keep::WorldPose : Keep::LocalPose);
            case 4:
                // Moves all things that hang on this parent at once, though none of them is
                // touched itself.
                return Mirror().pose.SetLocalPosition(Place(1));
            case 5:
                // A convex collider gets only the sphere or the box. The plain search takes the
                // triangles of the mesh itself as the faces of the solid, so the mesh has to be
                // its own hull, which the frame is not.
                return withMesh ? withMesh->SetMesh(Surface(Choice(withMesh->IsConvex() ? 2 : 4))) : void();
            case 6:
                // Changes the vertices within the same mesh, so the collider can tell only by the
                // version.
                return withMesh && withMesh->GetMesh()
                           ? withMesh->GetMesh()->SetVertices(Dented(*withMesh->GetMesh()))
                           : void();
            default:
                // Goes back to the scale noted when the thing was made, since a change of parent
                // that keeps the world pose may have altered the local one.
                return object.pose.SetLocalPose(Place(3), Turn(), scales.at(&one));
        }
    }

    struct Known {
        Collider* collider;
        plain::Shape shape;
    };
    // Lists the active things on the given layers, in the order they were made. Overlap queries
    // answer in that order too, so the lists can be compared directly. A mask of 5 takes layers 0
    // and 2: shifted by 2 it ends in 1, shifted by 1 it ends in 0.
    std::vector<Known> Shapes(LayerMask layers) {
        std::vector<Known> known;
        for (Collider* one : things) {
            if (one->IsActive() && (layers >> one->Owner().Layer() & 1))
                known.push_back({one, ShapeOf(*one)});
        }
        return known;
    }

private:
    SceneObject& Mirror() {
        if (!mirror) {
            mirror = &Scene::Create("mirror");
            // The three sizes are equal apart from the sign, so children are mirrored but not
            // sheared, however they are turned. The determinant is about -0.34.
            mirror->pose.SetLocalPose({1, 0, 0}, Quaternion::Euler(20, 40, 60), {-0.7f, 0.7f, 0.7f});
        }
        return *mirror;
    }

    Collider* Make(int number) {
        SceneObject& object = Scene::Create("thing");
        const float size = Number(0.2f, 1.5f);
        const Vector3 uneven{size, Number(0.2f, 1.5f) * (Choice(2) ? 1.0f : -1.0f), Number(0.2f, 1.5f)};
        // Spheres, which are kind 1, get an even scale. About half of the others are mirrored by a
        // negative y.
        object.pose.SetLocalPose(Place(3), Turn(), number % 4 == 1 ? Vector3{size, size, size} : uneven);
        object.SetLayer(Choice(3));
        Collider& made = AddShape(object, number % 4);
        scales[&made] = object.pose.LocalScale();
        return &made;
    }

    Collider& AddShape(SceneObject& object, int kind) {
        // The negative height is deliberate input: a box has to work with it, and ShapeOf() turns
        // it around again.
        if (kind == 0) return object.Add<BoxCollider>(Place(0.3f), Vector3{1, -0.5f, 0.7f});
        if (kind == 1) return object.Add<SphereCollider>(0.6f, Place(0.2f));
        if (kind == 2) return object.Add<MeshCollider>(Mesh::Cylinder(0.5f, 1, 7), true);
        return object.Add<MeshCollider>(Surface(Choice(4)));
    }

    // Kinds 2 and 3 both give the frame, so it is drawn as often as the closed sphere and box
    // together.
    Shared<Mesh> Surface(int kind) {
        if (kind == 0) return Mesh::Sphere(0.5f, 5);
        if (kind == 1) return Mesh::Box({1, 0.2f, 0.6f});
        // A frame: a square with a hole.
        auto mesh = Shared<Mesh>::Make();
        mesh->SetVertices({{-1, 0, -1},
                           {1, 0, -1},
                           {1, 0, 1},
                           {-1, 0, 1},
                           {-0.5f, 0, -0.5f},
                           {0.5f, 0, -0.5f},
                           {0.5f, 0, 0.5f},
                           {-0.5f, 0, 0.5f}});
        // Eight triangles, all facing up, form the ring between the outer corners 0 to 3 and the
        // inner corners 4 to 7. The last one uses a corner twice and has no area; nothing may ever
        // hit it.
        mesh->SetTriangles({0, 4, 1, 1, 4, 5, 1, 5, 2, 2, 5, 6, 2, 6, 3, 3, 6, 7, 3, 7, 0, 0, 7, 4, 0, 0, 1});
        return mesh;
    }

    std::vector<Vector3> Dented(const Mesh& mesh) {
        auto vertices = mesh.Vertices();
        // Large meshes shrink and small ones grow, so repeated dents neither blow a mesh up nor
        // let it vanish. A width of 1 becomes at least 0.5, and one of 0.6 at most 1.2.
        const float scale = mesh.LocalBounds().Size().x > 0.8f ? Number(0.5f, 1) : Number(1, 2);
        for (Vector3& one : vertices) one *= scale;
        return vertices;
    }

    // Rebuilds a collider for the plain search from its public properties and its pose. A sphere
    // becomes a center and a radius, all else a list of faces in the world. None of the collider's
    // own search code is used, so a mistake there cannot hide in both answers.
    static plain::Shape ShapeOf(Collider& collider) {
        const Transform& pose = collider.Pose();
        plain::Shape shape;
        if (const auto* sphere = dynamic_cast<SphereCollider*>(&collider)) {
            shape.center = pose.ToWorld(sphere->Center());
            // The longest of the three scaled axes decides the radius, so the shape stays round
            // under an uneven scale.
            for (const Vector3 axis : {Vector3::Right(), Vector3::Up(), Vector3::Forward()}) {
                shape.radius =
                    std::max(shape.radius, sphere->Radius() * plain::Length(pose.World().Direction(axis)));
            }
            return shape;
        }
        std::vector<Vector3> corners;
        std::vector<uint32_t> triangles;
        if (const auto* box = dynamic_cast<BoxCollider*>(&collider)) {
            // Boxes here are made with a negative height, and the sign is turned so that the faces
            // of the cube point outward: {1, -0.5, 0.7} becomes {1, 0.5, 0.7}.
            const auto cube = Mesh::Box(Vector3::Scale(box->Size(), {1, -1, 1}));
            for (const Vector3 one : cube->Vertices()) corners.push_back(box->Center() + one);
            triangles = cube->Triangles();
            shape.isSolid = true;
        } else {
            const auto& withMesh = dynamic_cast<MeshCollider&>(collider);
            corners = withMesh.GetMesh()->Vertices();
            triangles = withMesh.GetMesh()->Triangles();
            shape.isSolid = withMesh.IsConvex();
        }
        shape.center = pose.Position();
        const bool mirrored = pose.World().Determinant() < 0;
        for (size_t i = 0; i < triangles.size(); i += 3) {
            plain::Face face{pose.ToWorld(corners[triangles[i]]), pose.ToWorld(corners[triangles[i + 1]]),
                             pose.ToWorld(corners[triangles[i + 2]])};
            // Mirroring reverses the order of the corners as seen from the front; the swap lets
            // the face look outward again.
            if (mirrored) std::swap(face.b, face.c);
            // Drops triangles without area, such as the last one of the frame, which have no
            // normal.
            if (plain::Length(face.Normal()) < 1e-12) continue;
            shape.faces.push_back(face);
            for (const plain::Point corner : {face.a, face.b, face.c}) {
                shape.reach = std::max(shape.reach, plain::Length(corner - shape.center));
            }
        }
        return shape;
    }

    std::mt19937 random;
    // Stays in the order of making, on which the expected overlap lists rely.
    std::vector<Collider*> things;
    std::map<Collider*, Vector3> scales;
    SceneObject* mirror = nullptr;
};

// The first hit may be another one when two are equally near, so distances are compared.
void ExpectFirst(const std::vector<std::pair<double, Collider*>>& expected, std::span<const Hit> hits,
                 size_t most) {
    // Ends this helper when the counts differ, so the loop below never reads past the expected
    // hits.
    ASSERT_EQ(hits.size(), std::min(most, expected.size()));
    for (size_t i = 0; i < hits.size(); ++i) {
        EXPECT_NEAR(hits[i].distance, expected[i].first, 2e-4);
        EXPECT_EQ(hits[i].object, &hits[i].collider->Owner());
    }
}

TEST_F(PhysicsTest, RandomQueriesFindWhatAPlainSearchFinds) {
    Playground ground(7);
    std::array<Hit, 5> hits;
    std::array<Collider*, 20> found;
    size_t raysHit = 0, sweepsHit = 0, overlaps = 0;
    for (int round = 0; round < 700; ++round) {
        SCOPED_TRACE(round);
        // Several changes between two queries check that they add up, not only that each is
        // noticed alone.
        for (int i = 0; i < 3; ++i) ground.Change();
        // Half of the rounds use a mask from 1 to 7, which covers every mix of the three layers in
        // use except none.
        const LayerMask layers = ground.Choice(2) ? ALL_LAYERS : ground.Choice(7) + 1;
        const auto shapes = ground.Shapes(layers);
        const float length = ground.Choice(2) ? INFINITE : ground.Number(0, 6);
        std::vector<std::pair<double, Collider*>> expected;

        const Vector3 origin = ground.Place(4);
        // Half of the rays aim at a point near the middle, where most things are; the others go
        // anywhere and often miss.
        const Ray ray{origin,
                      ground.Choice(2) ? ground.Direction() : (ground.Place(2) - origin).Normalized()};
        for (const auto& [collider, shape] : shapes) {
            const auto distance = plain::Raycast(ray.origin, ray.direction, shape);
            if (distance && *distance <= length) expected.emplace_back(*distance, collider);
        }
        std::sort(expected.begin(), expected.end());
        ExpectFirst(expected, Physics::RaycastAll(ray, hits, length, layers), hits.size());
        raysHit += !expected.empty();
        const auto first = Physics::Raycast(ray, length, layers);
        ASSERT_EQ(first.has_value(), !expected.empty());
        const auto isFarther = [&](const SceneObject& object) {
            // Lets the nearest object pass and blocks at any other. The search therefore must not
            // stop at the first thing it meets, and is blocked exactly when at least two are
            // expected.
            return !expected.empty() && &object != &expected[0].second->Owner();
        };
        EXPECT_EQ(Physics::IsBlocked(ray, length, layers, isFarther), expected.size() > 1);

        const OrientedBox box{ground.Place(4),
                              {ground.Number(0, 0.5f), ground.Number(0.01f, 1), ground.Number(0.01f, 0.3f)},
                              ground.Choice(2) ? Quaternion() : ground.Turn()};
        const Vector3 way = ground.Direction();
        expected.clear();
        for (const auto& [collider, shape] : shapes) {
            const auto distance = plain::BoxCast(plain::Cuboid(box), way, shape);
            if (distance && *distance <= length) expected.emplace_back(*distance, collider);
        }
        std::sort(expected.begin(), expected.end());
        ExpectFirst(expected, Physics::BoxCastAll(box, way, hits, length, layers), hits.size());
        sweepsHit += !expected.empty();

        // When both ends are the same point, the capsule is a sphere.
        const Vector3 from = ground.Place(4), to = ground.Choice(2) ? from : ground.Place(4);
        const float radius = ground.Number(0.01f, 1);
        // What touches within a tenth of a millimetre may count either way.
        std::vector<Collider*> inCapsule, inBox, either;
        for (const auto& [collider, shape] : shapes) {
            // Negative when the shape reaches into the capsule. A gap of nearly zero could go
            // either way between the engine's floats and the doubles used here.
            const double gap = plain::Distance(from, to, shape, radius + 0.001) - radius;
            if (std::fabs(gap) < 1e-4) either.push_back(collider);
            if (gap < 0) inCapsule.push_back(collider);
            // A slightly smaller box that overlaps is a sure find. If only the slightly larger one
            // does, the shapes merely touch and the answer is open.
            const bool inSmaller = plain::Overlaps(plain::Cuboid(box, -1e-4), shape);
            if (inSmaller) inBox.push_back(collider);
            if (!inSmaller && plain::Overlaps(plain::Cuboid(box, 1e-4), shape)) either.push_back(collider);
        }
        // One doubtful shape spoils the comparison of whole lists, so the overlaps of this round
        // are left out. The last check makes sure that enough rounds remain.
        if (!either.empty()) continue;
        // The buffer holds the oldest 20, and this list starts with the oldest, so cutting its end
        // gives the same.
        inCapsule.resize(std::min(inCapsule.size(), found.size()));
        inBox.resize(std::min(inBox.size(), found.size()));
        overlaps += inCapsule.size() + inBox.size();
        EXPECT_THAT(Physics::OverlapCapsule(from, to, radius, found, layers),
                    testing::ElementsAreArray(inCapsule));
        EXPECT_THAT(Physics::OverlapBox(box, found, layers), testing::ElementsAreArray(inBox));
        // Later rounds would only repeat the failure; the trace names the first one.
        if (HasFailure()) return;
    }
    // The comparison means something only where there is something to find.
    EXPECT_GT(raysHit, 150u);
    EXPECT_GT(sweepsHit, 150u);
    EXPECT_GT(overlaps, 700u);
}

SceneObject& Place(std::string name, Vector3 position) {
    SceneObject& object = Scene::Create(std::move(name));
    object.pose.SetPosition(position);
    return object;
}

TEST_F(PhysicsTest, HitsTellWhatWasMetAndWhere) {
    SceneObject& wall = Place("wall", {0, 0, 5});
    auto& box = wall.Add<BoxCollider>(Vector3{}, Vector3{4, 4, 2});
    const auto ray = Physics::Raycast({{1, 1, 0}, {0, 0, 1}});
    ASSERT_TRUE(ray);
    EXPECT_EQ(ray->object, &wall);
    EXPECT_EQ(ray->collider, &box);
    // The wall is 2 deep around z = 5, so its front lies at 4.
    EXPECT_EQ(ray->point, (Vector3{1, 1, 4}));
    EXPECT_EQ(ray->normal, Vector3::Back());
    EXPECT_FLOAT_EQ(ray->distance, 4);

    // The corner of a turned box arrives first, at the edge of the wall.
    const auto sweep =
        Physics::BoxCast({{2.5f, 0, 0}, {0.5f, 1, 0.5f}, Quaternion::Euler(0, 45, 0)}, {0, 0, 1});
    ASSERT_TRUE(sweep);
    // Turned by 45 degrees, the box reaches sqrt(0.5), about 0.707, ahead of its center at x =
    // 2.5. The wall ends at x = 2, half a unit to the side, where the slanted face lies 0.5
    // further back. It reaches 0.207 ahead there and travels 3.793.
    EXPECT_NEAR(sweep->distance, 4 - (std::sqrt(0.5f) - 0.5f), 1e-4f);
    EXPECT_NEAR(sweep->point.x, 2, 1e-4f);
    EXPECT_NEAR(sweep->point.z, 4, 1e-4f);
}

TEST_F(PhysicsTest, RaysSeeFrontsOnlyAndPassThroughHolesAlsoWhenMirrored) {
    auto floor = Shared<Mesh>::Make();
    floor->SetVertices(
        {{-2, 0, -2}, {-2, 0, 2}, {0, 0, 2}, {0, 0, -2}, {1, 0, 2}, {1, 0, -2}, {2, 0, 2}, {2, 0, -2}});
    floor->SetTriangles({0, 1, 2, 0, 2, 3, 5, 4, 6, 5, 6, 7});  // nothing between x = 0 and x = 1
    SceneObject& object = Place("floor", {});
    object.Add<MeshCollider>(floor);
    for (const float side : {1.0f, -1.0f}) {
        // The second pass mirrors the floor. Its top must still be the side that is seen, and its
        // normal must still point up.
        object.pose.SetLocalScale({side, 1, 1});
        // Along the diagonal that two triangles share, no ray slips between them.
        for (float x = -1.9f; x < -0.1f; x += 0.013f) {
            // The first two triangles share the line from (-2, -2) to (0, 2) in x and z, which is
            // z = 2x + 2. Each ray falls exactly on it.
            const auto hit = Physics::Raycast({{x * side, 1, 2 * x + 2}, Vector3::Down()});
            ASSERT_TRUE(hit) << x;
            EXPECT_EQ(hit->normal, Vector3::Up());
        }
        EXPECT_FALSE(Physics::Raycast({{0.5f * side, 1, 0}, Vector3::Down()}));
        // From below the ray meets only the back of the floor and goes through.
        EXPECT_FALSE(Physics::Raycast({{-1 * side, -1, 0}, Vector3::Up()}));
        EXPECT_TRUE(Physics::Raycast({{1.5f * side, 1, 0}, Vector3::Down()}));
    }
}

TEST_F(PhysicsTest, WhatAQueryStartsInIsIgnoredAndWhatItTouchesIsAhead) {
    Place("near", {}).Add<BoxCollider>(Vector3{}, Vector3{2, 2, 2});
    SceneObject& far = Place("far", {0, 0, 5});
    far.Add<SphereCollider>(1.0f);
    EXPECT_EQ(Physics::Raycast({{}, Vector3::Forward()})->object, &far);
    // The moving box reaches from z = 0.5 to 1.5 and the near one ends at 1, so they overlap from
    // the start and the near one is ignored.
    EXPECT_EQ(Physics::BoxCast({{0, 0, 1}, {0.5f, 0.5f, 0.5f}, {}}, Vector3::Forward())->object, &far);

    EXPECT_EQ(Physics::Raycast({{0, 1, 0}, Vector3::Down()})->distance, 0);
    EXPECT_FALSE(Physics::Raycast({{0, 1, 0}, Vector3::Up()}));
    // Its underside lies at 1.5 - 0.5 = 1, exactly on the top of the near box. Such contact is no
    // overlap. It stops a move down at once, but neither a move away nor one along the surface.
    const OrientedBox onTop{{0, 1.5f, 0}, {0.5f, 0.5f, 0.5f}, {}};
    std::array<Collider*, 4> found;
    EXPECT_THAT(Physics::OverlapBox(onTop, found), IsEmpty());
    EXPECT_NEAR(Physics::BoxCast(onTop, Vector3::Down())->distance, 0, 1e-4f);
    EXPECT_FALSE(Physics::BoxCast(onTop, Vector3::Up()));
    EXPECT_FALSE(Physics::BoxCast(onTop, Vector3::Right()));
}

TEST_F(PhysicsTest, ChangesCountAtOnce) {
    SceneObject& parent = Place("parent", {});
    SceneObject& object = Scene::Create("object", &parent);
    auto& collider = object.Add<MeshCollider>(Mesh::Box({0.1f, 0.1f, 0.1f}));
    std::array<Collider*, 4> found;
    const auto isAt = [&](float x, LayerMask layers = ALL_LAYERS) {
        return !Physics::OverlapSphere({x, 0, 0}, 0.1f, found, layers).empty();
    };
    const int layer = Layers::Index("Physics test");
    EXPECT_TRUE(isAt(0));
    parent.pose.SetPosition({5, 0, 0});
    EXPECT_TRUE(isAt(5) && !isAt(0));
    // The object keeps its local pose, which is zero, and so jumps from the parent's place at 5
    // back to the origin.
    object.SetParent(nullptr, Keep::LocalPose);
    EXPECT_TRUE(isAt(0) && !isAt(5));
    object.SetLayer(layer);
    EXPECT_TRUE(isAt(0, 1u << layer) && !isAt(0, ~(1u << layer)));
    collider.SetEnabled(false);
    EXPECT_FALSE(isAt(0));
    // Switched off, the collider is hidden from queries but still knows its bounds.
    EXPECT_EQ(collider.WorldBounds().Size(), (Vector3{0.1f, 0.1f, 0.1f}));
    collider.SetEnabled(true);
    // The parent still stands at 5, so only keeping the world pose leaves the object at the origin
    // for the checks that follow.
    object.SetParent(&parent, Keep::WorldPose);
    parent.SetActive(false);
    EXPECT_FALSE(isAt(0));
    parent.SetActive(true);
    EXPECT_TRUE(isAt(0));

    // Edits the mesh in place; the collider is not told and has to find the triangle at x = 9 by
    // itself.
    collider.GetMesh()->SetVertices({{9, -1, -1}, {9, 1, -1}, {9, 0, 1}});
    collider.GetMesh()->SetTriangles({0, 1, 2});
    EXPECT_TRUE(isAt(9) && !isAt(0));
    collider.SetMesh(nullptr);
    EXPECT_FALSE(isAt(9));
    EXPECT_TRUE(collider.WorldBounds().IsEmpty());
    auto later = Shared<Mesh>::Make();
    collider.SetMesh(later);
    EXPECT_FALSE(isAt(0));
    later->SetVertices({{0, -1, -1}, {0, 1, -1}, {0, 0, 1}});
    later->SetTriangles({0, 1, 2});
    EXPECT_TRUE(isAt(0));
    // Ends the mesh while the collider still refers to it, which must count as having none.
    later.Destroy();
    EXPECT_FALSE(isAt(0));

    collider.SetMesh(Mesh::Box());
    object.pose.SetEulerAngles({0, 45, 0});
    // A cube of size 1 turned by 45 degrees is as wide as its diagonal.
    EXPECT_NEAR(collider.WorldBounds().Size().x, std::sqrt(2.0f), 1e-4f);
    Scene::DestroyNow(&collider);
    EXPECT_FALSE(isAt(0));
}

// Its hooks run before its child's collider has had any.
class Prober : public Component {
public:
    std::vector<size_t> seen;
    void OnCreated() override { Probe(); }
    void OnEnabled() override { Probe(); }
    void OnDisabled() override { Probe(); }
    void Probe() {
        std::array<Collider*, 4> found;
        seen.push_back(Physics::OverlapSphere({}, 0.1f, found).size());
    }
};

TEST_F(PhysicsTest, HooksAlreadySeeWhoIsActive) {
    SceneObject& object = Scene::Create("object");
    object.SetActive(false);
    auto& prober = object.Add<Prober>();
    Scene::Create("child", &object).Add<SphereCollider>();
    object.SetActive(true);
    object.SetActive(false);
    // Creation and enabling both find the sphere of the child, and disabling no longer does. The
    // prober was added to an inactive object, so its first hook ran only when the object was
    // switched on, with the child already there.
    EXPECT_THAT(prober.seen, ElementsAre(1, 1, 0));
}

TEST_F(PhysicsTest, ABufferThatIsTooSmallHoldsTheNearestOrTheOldest) {
    std::vector<Collider*> made;
    for (const float z : {7.0f, 1.0f, 5.0f, 3.0f}) {
        made.push_back(&Place("one", {0, 0, z}).Add<BoxCollider>(Vector3{}, Vector3{1, 1, 1}));
    }
    // The box at z = 1 is the nearest, but as a trigger it appears only when triggers are
    // included.
    made[1]->SetTrigger(true);
    std::array<Hit, 2> hits;
    const auto nearest = Physics::RaycastAll({{}, Vector3::Forward()}, hits);
    // Both casts write into the same array, so the first result has to be checked before the
    // second cast.
    EXPECT_THAT((std::vector{nearest[0].collider, nearest[1].collider}), ElementsAre(made[3], made[2]));
    const auto all =
        Physics::RaycastAll({{}, Vector3::Forward()}, hits, INFINITE, ALL_LAYERS, Triggers::Include);
    EXPECT_EQ(all[0].collider, made[1]);
    std::array<Collider*, 2> found;
    // Made first, at 7, then the trigger at 1, then at 5: the two places are taken before the box
    // at 3, though it lies nearer.
    EXPECT_THAT(Physics::OverlapCapsule({}, {0, 0, 9}, 0.1f, found), ElementsAre(made[0], made[2]));
    EXPECT_THAT(Physics::OverlapSphere({}, 100, std::span(found).first(0)), IsEmpty());
}

TEST_F(PhysicsTest, OddNumbersFindNothingAndHarmNothing) {
    const float none = std::numeric_limits<float>::quiet_NaN();
    Place("box", {}).Add<BoxCollider>(Vector3{}, Vector3{2, 2, 2});
    SceneObject& lost = Place("lost", {none, 0, 0});
    lost.Add<BoxCollider>();
    lost.Add<MeshCollider>(Mesh::Box());
    SceneObject& flat = Place("flat", {});
    // Without height the pose has no volume, so this mesh collider has no shape and must not add
    // to the counts below.
    flat.pose.SetLocalScale({1, 0, 1});
    flat.Add<MeshCollider>(Mesh::Box());
    std::array<Collider*, 4> found;
    std::array<Hit, 4> hits;
    // A direction of zero, one with a part that is not a number, and one of infinite length.
    for (const Vector3 way : {Vector3{}, Vector3{none, 0, 1}, Vector3{0, 0, INFINITE}}) {
        EXPECT_FALSE(Physics::Raycast({{0, 0, -5}, way}));
        EXPECT_FALSE(Physics::BoxCast({{0, 0, -5}, {1, 1, 1}, {}}, way));
    }
    EXPECT_FALSE(Physics::Raycast({{0, 0, none}, Vector3::Forward()}));
    EXPECT_FALSE(Physics::Raycast({{0, 0, -5}, Vector3::Forward()}, none));
    EXPECT_FALSE(Physics::Raycast({{0, 0, -5}, Vector3::Forward()}, -1));
    EXPECT_THAT(Physics::OverlapSphere({}, none, found), IsEmpty());
    EXPECT_THAT(Physics::OverlapSphere({}, -1, found), IsEmpty());
    EXPECT_THAT(Physics::OverlapBox({{}, {none, 1, 1}, {}}, found), IsEmpty());
    EXPECT_THAT(Physics::OverlapBox({{}, {1, 1, 1}, {none, 0, 0, 1}}, found), IsEmpty());
    // A negative half size and a rotation of all zeros are finite, so they are accepted, and the
    // box at the origin is the one find.
    EXPECT_EQ(Physics::OverlapBox({{}, {-1, 1, 1}, {0, 0, 0, 0}}, found).size(), 1u);
    // The direction is nine units long and serves all the same, since the query brings it to
    // length one.
    EXPECT_EQ(Physics::BoxCastAll({{0, 0, -5}, {1, 1, 1}, {}}, {0, 0, 9}, hits).size(), 1u);
}

TEST_F(PhysicsTest, ClosestPointsLieOnTheCollider) {
    SceneObject& object = Place("object", {1, 0, 0});
    object.pose.SetLocalScale({-2, 1, 1});
    // The scale of -2 stretches shapes of width 1 to reach from x = 0 to 2, and the sphere of 0.5
    // to a radius of 1. From inside, at y = 0.4, the open mesh gives its surface at 0.5, while the
    // convex one is solid and gives the point itself. Without a mesh the point comes back
    // unchanged.
    const struct {
        Collider& collider;
        Vector3 point, closest;
    } cases[] = {
        {object.Add<BoxCollider>(Vector3{}, Vector3{1, -1, 1}), {5, 5, 0}, {2, 0.5f, 0}},
        {object.Add<BoxCollider>(Vector3{}, Vector3{1, 1, 1}), {0.5f, 0.2f, 0}, {0.5f, 0.2f, 0}},
        {object.Add<SphereCollider>(0.5f), {1, 5, 0}, {1, 1, 0}},
        {object.Add<MeshCollider>(Mesh::Box()), {5, 0.2f, 0}, {2, 0.2f, 0}},
        {object.Add<MeshCollider>(Mesh::Box()), {1, 0.4f, 0}, {1, 0.5f, 0}},
        {object.Add<MeshCollider>(Mesh::Box(), true), {1, 0.4f, 0}, {1, 0.4f, 0}},
        {object.Add<MeshCollider>(Shared<Mesh>()), {5, 0, 0}, {5, 0, 0}},
    };
    for (const auto& one : cases) EXPECT_EQ(one.collider.ClosestPoint(one.point), one.closest);
}

TEST_F(PhysicsTest, NewCollidersFitWhatTheirObjectDraws) {
    SceneObject& object = Place("object", {});
    const auto mesh = Mesh::Box({1, 2, 3});
    object.Add<MeshRenderer>(mesh);
    EXPECT_EQ(object.Add<BoxCollider>().Size(), (Vector3{1, 2, 3}));
    EXPECT_EQ(object.Add<MeshCollider>().GetMesh(), mesh);
    // A size that is given wins over what the object draws.
    EXPECT_EQ(object.Add<BoxCollider>(Vector3{}, Vector3::One()).Size(), Vector3::One());
}

TEST_F(PhysicsTest, AHullIsClosedAndHoldsAllPoints) {
    std::mt19937 random(3);
    std::uniform_real_distribution<float> number(-1, 1);
    for (int round = 0; round < 200; ++round) {
        // Clouds, grids with many points in one plane, and flat sheets.
        std::vector<Vector3> points;
        for (int i = 0; i < 4 + round; ++i) {
            Vector3 point{number(random), number(random), round % 3 == 2 ? 0 : number(random)};
            // The grid has only the whole numbers from -2 to 2 on each axis, so many points
            // coincide or share a plane.
            if (round % 3 == 1)
                point = {std::round(point.x * 2), std::round(point.y * 2), std::round(point.z * 2)};
            points.push_back(point);
        }
        const auto hull = ConvexHull(points);
        ASSERT_GE(hull.size(), 4u);
        std::map<std::array<float, 6>, int> edges;
        for (const Triangle& one : hull) {
            for (const Vector3 point : points) {
                // Every point lies behind the plane of every face, or in it, with a little room
                // for rounding.
                EXPECT_LT(Vector3::Dot(Unit(one.Facing()), point - one.a), 1e-4f) << round;
            }
            for (const auto& [p, q] : {std::pair(one.a, one.b), {one.b, one.c}, {one.c, one.a}}) {
                // In a closed surface the two faces at an edge walk it in opposite directions. One
                // adds 1 to p-q and takes 1 from q-p, the other does the reverse, and both end at
                // zero. A hole leaves 1 and -1. Corners are compared exactly, so faces have to
                // share the very same points.
                ++edges[{p.x, p.y, p.z, q.x, q.y, q.z}];
                --edges[{q.x, q.y, q.z, p.x, p.y, p.z}];
            }
        }
        for (const auto& [edge, balance] : edges) EXPECT_EQ(balance, 0) << round;
    }
}

}  // namespace
}  // namespace engine
