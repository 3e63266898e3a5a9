#include "engine/physics/physics.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>

#include "engine/graphics/mesh_renderer.h"
#include "engine/object/scene.h"
#include "engine/physics/box_collider.h"
#include "engine/physics/mesh_collider.h"
#include "engine/physics/plain_search.h"
#include "engine/physics/sphere_collider.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class PhysicsTest : public testing::Test {
protected:
    PhysicsTest() { Physics::Reset(); }
    ~PhysicsTest() override { Scene::End(); }
};

// A home of random things that changes all the time.
class Playground {
public:
    explicit Playground(unsigned seed) : random(seed) {
        for (int i = 0; i < 100; ++i) things.push_back(Make(i));
    }

    float Number(float low, float high) { return std::uniform_real_distribution(low, high)(random); }
    int Choice(int count) { return std::uniform_int_distribution(0, count - 1)(random); }
    Vector3 Place(float reach) {
        return {Number(-reach, reach), Number(-reach, reach), Number(-reach, reach)};
    }
    Quaternion Turn() { return Quaternion::Euler(Place(180)); }
    Vector3 Direction() {
        // Often along an axis, as in a home.
        const Vector3 axes[] = {Vector3::Up(), Vector3::Down(), Vector3::Left(), Vector3::Forward()};
        return Choice(3) == 0 ? axes[Choice(4)] : Turn() * Vector3::Forward();
    }

    void Change() {
        Collider& one = *things[Choice(static_cast<int>(things.size()))];
        SceneObject& object = one.Owner();
        auto* withMesh = dynamic_cast<MeshCollider*>(&one);
        switch (Choice(9)) {
            case 0:
                return object.SetActive(Choice(5) > 0);
            case 1:
                return one.SetEnabled(Choice(5) > 0);
            case 2:
                return object.SetLayer(Choice(3));
            case 3:
                return object.SetParent(Choice(2) ? nullptr : &Mirror(),
                                        Choice(2) ? Keep::WorldPose : Keep::LocalPose);
            case 4:
                return Mirror().pose.SetLocalPosition(Place(1));
            case 5:
                return withMesh ? withMesh->SetMesh(Surface(Choice(withMesh->IsConvex() ? 2 : 4))) : void();
            case 6:
                return withMesh && withMesh->GetMesh()
                           ? withMesh->GetMesh()->SetVertices(Dented(*withMesh->GetMesh()))
                           : void();
            default:
                return object.pose.SetLocalPose(Place(3), Turn(), scales.at(&one));
        }
    }

    struct Known {
        Collider* collider;
        plain::Shape shape;
    };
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
            mirror->pose.SetLocalPose({1, 0, 0}, Quaternion::Euler(20, 40, 60), {-0.7f, 0.7f, 0.7f});
        }
        return *mirror;
    }

    Collider* Make(int number) {
        SceneObject& object = Scene::Create("thing");
        const float size = Number(0.2f, 1.5f);
        const Vector3 uneven{size, Number(0.2f, 1.5f) * (Choice(2) ? 1.0f : -1.0f), Number(0.2f, 1.5f)};
        object.pose.SetLocalPose(Place(3), Turn(), number % 4 == 1 ? Vector3{size, size, size} : uneven);
        object.SetLayer(Choice(3));
        Collider& made = AddShape(object, number % 4);
        scales[&made] = object.pose.LocalScale();
        return &made;
    }

    Collider& AddShape(SceneObject& object, int kind) {
        if (kind == 0) return object.Add<BoxCollider>(Place(0.3f), Vector3{1, -0.5f, 0.7f});
        if (kind == 1) return object.Add<SphereCollider>(0.6f, Place(0.2f));
        if (kind == 2) return object.Add<MeshCollider>(Mesh::Cylinder(0.5f, 1, 7), true);
        return object.Add<MeshCollider>(Surface(Choice(4)));
    }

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
        mesh->SetTriangles({0, 4, 1, 1, 4, 5, 1, 5, 2, 2, 5, 6, 2, 6, 3, 3, 6, 7, 3, 7, 0, 0, 7, 4, 0, 0, 1});
        return mesh;
    }

    std::vector<Vector3> Dented(const Mesh& mesh) {
        auto vertices = mesh.Vertices();
        const float scale = mesh.LocalBounds().Size().x > 0.8f ? Number(0.5f, 1) : Number(1, 2);
        for (Vector3& one : vertices) one *= scale;
        return vertices;
    }

    static plain::Shape ShapeOf(Collider& collider) {
        const Transform& pose = collider.Pose();
        plain::Shape shape;
        if (const auto* sphere = dynamic_cast<SphereCollider*>(&collider)) {
            shape.center = pose.ToWorld(sphere->Center());
            for (const Vector3 axis : {Vector3::Right(), Vector3::Up(), Vector3::Forward()}) {
                shape.radius =
                    std::max(shape.radius, sphere->Radius() * plain::Length(pose.World().Direction(axis)));
            }
            return shape;
        }
        std::vector<Vector3> corners;
        std::vector<uint32_t> triangles;
        if (const auto* box = dynamic_cast<BoxCollider*>(&collider)) {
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
            if (mirrored) std::swap(face.b, face.c);
            if (plain::Length(face.Normal()) < 1e-12) continue;
            shape.faces.push_back(face);
            for (const plain::Point corner : {face.a, face.b, face.c}) {
                shape.reach = std::max(shape.reach, plain::Length(corner - shape.center));
            }
        }
        return shape;
    }

    std::mt19937 random;
    std::vector<Collider*> things;
    std::map<Collider*, Vector3> scales;
    SceneObject* mirror = nullptr;
};

// The first hit may be another one when two are equally near, so distances are compared.
void ExpectFirst(const std::vector<std::pair<double, Collider*>>& expected, std::span<const Hit> hits,
                 size_t most) {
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
    for (int round = 0; round < 1000; ++round) {
        SCOPED_TRACE(round);
        for (int i = 0; i < 3; ++i) ground.Change();
        const LayerMask layers = ground.Choice(2) ? ALL_LAYERS : ground.Choice(7) + 1;
        const auto shapes = ground.Shapes(layers);
        const float length = ground.Choice(2) ? INFINITE : ground.Number(0, 6);
        std::vector<std::pair<double, Collider*>> expected;

        const Vector3 origin = ground.Place(4);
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

        const Vector3 from = ground.Place(4), to = ground.Choice(2) ? from : ground.Place(4);
        const float radius = ground.Number(0.01f, 1);
        // What touches within a tenth of a millimetre may count either way.
        std::vector<Collider*> inCapsule, inBox, either;
        for (const auto& [collider, shape] : shapes) {
            const double gap = plain::Distance(from, to, shape, radius + 0.001) - radius;
            if (std::fabs(gap) < 1e-4) either.push_back(collider);
            if (gap < 0) inCapsule.push_back(collider);
            const bool inSmaller = plain::Overlaps(plain::Cuboid(box, -1e-4), shape);
            if (inSmaller) inBox.push_back(collider);
            if (!inSmaller && plain::Overlaps(plain::Cuboid(box, 1e-4), shape)) either.push_back(collider);
        }
        if (!either.empty()) continue;
        inCapsule.resize(std::min(inCapsule.size(), found.size()));
        inBox.resize(std::min(inBox.size(), found.size()));
        overlaps += inCapsule.size() + inBox.size();
        EXPECT_THAT(Physics::OverlapCapsule(from, to, radius, found, layers),
                    testing::ElementsAreArray(inCapsule));
        EXPECT_THAT(Physics::OverlapBox(box, found, layers), testing::ElementsAreArray(inBox));
        if (HasFailure()) return;
    }
    // The comparison means something only where there is something to find.
    EXPECT_GT(raysHit, 250u);
    EXPECT_GT(sweepsHit, 250u);
    EXPECT_GT(overlaps, 1000u);
}

}  // namespace
}  // namespace engine
