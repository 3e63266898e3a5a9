// Spatial queries against the Bullet library, on the same scene of 2,000 colliders: a floor of furniture,
// half of it boxes, the rest meshes and spheres.
#include <btBulletCollisionCommon.h>

#include <array>
#include <memory>
#include <random>

#include "bench/ratios.h"
#include "engine/object/scene.h"
#include "engine/physics/box_collider.h"
#include "engine/physics/mesh_collider.h"
#include "engine/physics/physics.h"
#include "engine/physics/sphere_collider.h"

namespace {

using engine::Quaternion;
using engine::Vector3;

constexpr int COLLIDERS = 2000;
constexpr int QUERIES = 1024;
constexpr int MOVES = 50;
constexpr float LENGTH = 10;

std::mt19937 randomness(1);

float Number(float low, float high) {
    return std::uniform_real_distribution(low, high)(randomness);
}

Vector3 Place() {
    return {Number(-20, 20), Number(0, 3), Number(-20, 20)};
}

Quaternion Turn() {
    return Quaternion::Euler(Number(0, 10), Number(0, 360), 0);
}

btVector3 ToBullet(Vector3 v) {
    return {v.x, v.y, v.z};
}

btTransform ToBullet(Vector3 position, Quaternion turn) {
    return btTransform(btQuaternion(turn.x, turn.y, turn.z, turn.w), ToBullet(position));
}

struct Home {
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btCollisionWorld world{&dispatcher, &broadphase, &configuration};
    std::vector<std::unique_ptr<btCollisionShape>> shapes;
    std::vector<std::unique_ptr<btCollisionObject>> bulletObjects;
    btTriangleMesh bulletMesh;
    std::vector<engine::SceneObject*> objects;
    engine::Shared<engine::Mesh> mesh = engine::Mesh::Sphere(0.5f, 16);

    Home() {
        const auto& corners = mesh->Vertices();
        const auto& triangles = mesh->Triangles();
        for (size_t i = 0; i < triangles.size(); i += 3) {
            // Bullet's triangles face the other way round in its right-handed world.
            bulletMesh.addTriangle(ToBullet(corners[triangles[i]]), ToBullet(corners[triangles[i + 1]]),
                                   ToBullet(corners[triangles[i + 2]]));
        }
        btCollisionShape* sharedMesh = Keep(new btBvhTriangleMeshShape(&bulletMesh, true));
        for (int i = 0; i < COLLIDERS; ++i) Add(i, sharedMesh);
    }
    ~Home() {
        for (const auto& object : bulletObjects) world.removeCollisionObject(object.get());
        engine::Scene::End();
    }

    void Add(int number, btCollisionShape* sharedMesh) {
        const Vector3 place = Place();
        const Quaternion turn = Turn();
        engine::SceneObject& object = engine::Scene::Create("thing");
        object.pose.SetLocalPose(place, turn, Vector3::One());
        objects.push_back(&object);
        btCollisionShape* shape = sharedMesh;
        if (number % 6 < 3) {
            const Vector3 size{Number(0.2f, 2), Number(0.2f, 2), Number(0.2f, 1)};
            object.Add<engine::BoxCollider>(Vector3{}, size);
            shape = Keep(new btBoxShape(ToBullet(size * 0.5f)));
        } else if (number % 6 == 3) {
            const float radius = Number(0.1f, 0.6f);
            object.Add<engine::SphereCollider>(radius);
            shape = Keep(new btSphereShape(radius));
        } else {
            object.Add<engine::MeshCollider>(mesh);
        }
        bulletObjects.push_back(std::make_unique<btCollisionObject>());
        bulletObjects.back()->setCollisionShape(shape);
        bulletObjects.back()->setWorldTransform(ToBullet(place, turn));
        world.addCollisionObject(bulletObjects.back().get());
    }

    btCollisionShape* Keep(btCollisionShape* shape) {
        shapes.emplace_back(shape);
        return shape;
    }
};

struct Question {
    Vector3 from, way;
    Quaternion turn;
    Vector3 half;
};

const std::vector<Question>& Questions() {
    static const std::vector<Question> questions = [] {
        std::vector<Question> made;
        for (int i = 0; i < QUERIES; ++i) {
            const Vector3 way = Quaternion::Euler(Number(-30, 30), Number(0, 360), 0) * Vector3::Forward();
            made.push_back(
                {Place(), way, Turn(), {Number(0.05f, 0.5f), Number(0.05f, 1), Number(0.05f, 0.5f)}});
        }
        return made;
    }();
    return questions;
}

using Ask = bool (*)(Home&, const Question&);  // whether something was found

void Compare(Home& home, const std::string& what, Ask ours, Ask bullet) {
    for (const auto& [name, ask] : {std::pair("/ours", ours), std::pair("/Bullet", bullet)}) {
        const auto measure = [&home, ask = ask](benchmark::State& state) {
            const auto& questions = Questions();
            size_t next = 0;
            for (auto _ : state) {
                benchmark::DoNotOptimize(ask(home, questions[next]));
                next = (next + 1) % QUERIES;
            }
        };
        benchmark::RegisterBenchmark((what + name).c_str(), measure)->Repetitions(5)->MinTime(0.1);
    }
    // The comparison means something only where both find about the same.
    const auto found = [&](Ask ask) {
        return std::count_if(Questions().begin(), Questions().end(),
                             [&](const Question& q) { return ask(home, q); });
    };
    const auto oursFound = found(ours), bulletFound = found(bullet);
    std::fprintf(stderr, "%-28sfound by %d and %d of %d\n", what.c_str(), int(oursFound), int(bulletFound),
                 QUERIES);
}

bool OurRay(Home&, const Question& q) {
    return engine::Physics::Raycast({q.from, q.way}, LENGTH).has_value();
}

bool BulletRay(Home& home, const Question& q) {
    const btVector3 from = ToBullet(q.from), to = ToBullet(q.from + q.way * LENGTH);
    btCollisionWorld::ClosestRayResultCallback result(from, to);
    home.world.rayTest(from, to, result);
    return result.hasHit();
}

bool OurSweep(Home&, const Question& q) {
    return engine::Physics::BoxCast({q.from, q.half, q.turn}, q.way, LENGTH).has_value();
}

bool BulletSweep(Home& home, const Question& q) {
    const btBoxShape box(ToBullet(q.half));
    const btTransform from = ToBullet(q.from, q.turn), to = ToBullet(q.from + q.way * LENGTH, q.turn);
    btCollisionWorld::ClosestConvexResultCallback result(from.getOrigin(), to.getOrigin());
    home.world.convexSweepTest(&box, from, to, result);
    return result.hasHit();
}

bool OurOverlap(const engine::OrientedBox& box) {
    std::array<engine::Collider*, 20> found;
    return !engine::Physics::OverlapBox(box, found).empty();
}

struct Contacts : btCollisionWorld::ContactResultCallback {
    std::array<const btCollisionObject*, 20> found;
    size_t count = 0;

    btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper*, int, int,
                             const btCollisionObjectWrapper* other, int, int) override {
        const auto end = found.begin() + count;
        const auto* object = other->getCollisionObject();
        if (point.getDistance() >= 0 || count == found.size() || std::find(found.begin(), end, object) != end)
            return 0;
        found[count++] = object;
        return 0;
    }
};

bool BulletOverlap(Home& home, btCollisionShape& shape, const btTransform& pose) {
    btCollisionObject object;
    object.setCollisionShape(&shape);
    object.setWorldTransform(pose);
    Contacts contacts;
    home.world.contactTest(&object, contacts);
    return contacts.count > 0;
}

bool OurBoxOverlap(Home&, const Question& q) {
    return OurOverlap({q.from, q.half, q.turn});
}

bool BulletBoxOverlap(Home& home, const Question& q) {
    btBoxShape box(ToBullet(q.half));
    return BulletOverlap(home, box, ToBullet(q.from, q.turn));
}

bool OurSphereOverlap(Home&, const Question& q) {
    std::array<engine::Collider*, 20> found;
    return !engine::Physics::OverlapSphere(q.from, q.half.x, found).empty();
}

bool BulletSphereOverlap(Home& home, const Question& q) {
    btSphereShape sphere(q.half.x);
    return BulletOverlap(home, sphere, ToBullet(q.from, q.turn));
}

Vector3 PlaceAfterMove(const Question& q, int number) {
    return q.from + q.way * (0.1f * static_cast<float>(number));
}

bool OurMoves(Home& home, const Question& q) {
    for (int i = 0; i < MOVES; ++i) home.objects[i * 37]->pose.SetPosition(PlaceAfterMove(q, i));
    return OurRay(home, q);
}

bool BulletMoves(Home& home, const Question& q) {
    for (int i = 0; i < MOVES; ++i) {
        btCollisionObject& object = *home.bulletObjects[i * 37];
        object.getWorldTransform().setOrigin(ToBullet(PlaceAfterMove(q, i)));
        home.world.updateSingleAabb(&object);
    }
    return BulletRay(home, q);
}

}  // namespace

int main(int argc, char** argv) {
    Home home;
    Compare(home, "Ray", OurRay, BulletRay);
    Compare(home, "Box sweep", OurSweep, BulletSweep);
    Compare(home, "Box overlap", OurBoxOverlap, BulletBoxOverlap);
    Compare(home, "Sphere overlap", OurSphereOverlap, BulletSphereOverlap);
    Compare(home, "Move 50, then a ray", OurMoves, BulletMoves);
    return RunWithRatios(argc, argv);
}
