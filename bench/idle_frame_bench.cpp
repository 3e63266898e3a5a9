// What a furnished home of 12 rooms, 60 walls and 300 objects costs the core in each frame while people only
// look at it, and while one object moves.
#include "bench/ratios.h"
#include "engine/allocations.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/light.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/graphics/reflection_probe.h"
#include "engine/object/scene.h"
#include "engine/physics/box_collider.h"
#include "engine/physics/mesh_collider.h"
#include "engine/ui/build.h"
#include "headless/application.h"

namespace {

using engine::Scene;
using engine::SceneObject;
using engine::Vector3;

// Builds a furnished home straight from engine parts, without the app, and measures what a frame
// costs while nothing changes and while one object moves. Home fills the scene with a camera, a
// sun, rooms with walls and objects, and a toolbar. Measure then runs rounds of 600 frames,
// calling a given step before each, and keeps the lowest processor time and the lowest number of
// allocations. Main passes an empty step first, then one that moves the object made last.
constexpr int ROOMS = 12, WALLS_A_ROOM = 5, OBJECTS_A_ROOM = 25;
constexpr float WIDTH = 5, HEIGHT = 2.7f;
constexpr int FRAMES = 600, ROUNDS = 20;
constexpr double SCREEN_FRAME = 1.0 / 60, SHARE = 0.05;

class Home {
public:
    // Set anew by each AddObject, so it ends as the last object of the last room. The scene has
    // the object; this just points to it.
    SceneObject* lastObject = nullptr;

    Home() {
        Scene::Make<engine::Camera>().Pose().SetPosition({0, 1.6f, 0});
        Scene::Create("Sun").Add<engine::Light>(engine::LightKind::Sun);
        for (int i = 0; i < ROOMS; ++i) {
            AddRoom({static_cast<float>(i % 4) * WIDTH, 0, static_cast<float>(i / 4) * WIDTH});
        }
        AddToolbar();
    }

private:
    // Walls and objects are children of the room, so their places count from its middle.
    void AddRoom(Vector3 middle) {
        SceneObject& room = Scene::Create("Room");
        room.pose.SetPosition(middle);
        room.Add<engine::ReflectionProbe>().SetSize({WIDTH, HEIGHT, WIDTH});
        for (int i = 0; i < WALLS_A_ROOM; ++i) {
            SceneObject& wall = Scene::Create("Wall", &room);
            // Four walls stand 2.5 from the middle, a quarter turn apart. For i = 4 the turn is
            // full and the distance 0, which puts that wall across the middle.
            const auto turn = engine::Quaternion::Euler(0, static_cast<float>(i) * 90, 0);
            const float distance = i < 4 ? WIDTH / 2 : 0;  // the last one divides the room
            wall.pose.SetLocalPose(turn * Vector3{0, HEIGHT / 2, distance}, turn, Vector3::One());
            // Each wall has a mesh of its own, used for drawing and for collisions, while the
            // parts of objects share one shape.
            const auto mesh = engine::Mesh::Box({WIDTH, HEIGHT, 0.1f});
            wall.Add<engine::MeshRenderer>(mesh, paint);
            wall.Add<engine::MeshCollider>(mesh);
        }
        for (int i = 0; i < OBJECTS_A_ROOM; ++i) {
            // A grid of five by five, one apart: i = 0 stands at (-2, 0, -2) and i = 24 at (2, 0,
            // 2).
            AddObject({static_cast<float>(i % 5) - 2, 0, static_cast<float>(i / 5) - 2}, room);
        }
    }

    void AddObject(Vector3 place, SceneObject& room) {
        lastObject = &Scene::Create("Object", &room);
        lastObject->pose.SetLocalPosition(place);
        lastObject->Add<engine::BoxCollider>(Vector3{0, 0.5f, 0}, Vector3{0.6f, 1, 0.6f});
        // Two boxes, each 0.5 high, one on the other: they fill the collider, which reaches from
        // the floor to 1.
        for (const float height : {0.25f, 0.75f}) {
            SceneObject& part = Scene::Create("Part", lastObject);
            part.pose.SetLocalPosition({0, height, 0});
            part.Add<engine::MeshRenderer>(shape, paint);
        }
    }

    static void AddToolbar() {
        using namespace engine::build;
        Piece bar = Column(engine::Canvas::Make("Toolbar")).Padding(12).Gap(8);
        for (int i = 0; i < 20; ++i) TextButton(bar, "Elemento", engine::Theme::Current().Quiet(), "couch");
    }

    // Has its value before the constructor's body runs, so AddRoom can use it there.
    engine::Shared<engine::Material> paint = engine::Shared<engine::Material>::Make();
    engine::Shared<engine::Mesh> shape = engine::Mesh::Box({0.6f, 0.5f, 0.6f});
};

// Of the best round.
struct Cost {
    // Starts at a whole frame, so a slower home is still reported as 1.
    double share = 1;  // of a screen's frame
    size_t allocations = SIZE_MAX;
};

// The step gets the number of the frame within its round, from 0 again in each round.
template <class Step>
Cost Measure(headless::Application& application, const Step& step) {
    Cost cost;
    for (int round = 0; round < ROUNDS; ++round) {
        const size_t allocationsBefore = allocations;
        const double begin = CpuSeconds();
        for (int i = 0; i < FRAMES; ++i) {
            step(i);
            application.Frames();
        }
        // Time and allocations have their minimum taken apart, so they may stem from different
        // rounds. Early rounds, in which buffers still grow, don't spoil the result.
        cost.share = std::min(cost.share, (CpuSeconds() - begin) / FRAMES / SCREEN_FRAME);
        cost.allocations = std::min(cost.allocations, allocations - allocationsBefore);
    }
    return cost;
}

}  // namespace

int main() {
    headless::Application application;
    const Home home;
    application.Frames(10);  // everything starts and is told to the display

    const Cost idle = Measure(application, [](int) {});
    PrintRatio("Idle home, share of a 60 Hz frame", idle.share, SHARE);
    // Counted over a whole round of 600 frames, so even a rare allocation shows.
    PrintRatio("Idle home, allocations", static_cast<double>(idle.allocations), 0);

    const Vector3 place = home.lastObject->pose.Position();
    const Cost moving = Measure(application, [&](int frame) {
        // Counted from the fixed place, so the object doesn't drift away over the rounds: frame
        // 599 is 0.599 to the right, and the next round starts at the place again.
        home.lastObject->pose.SetPosition(place + Vector3::Right() * (0.001f * static_cast<float>(frame)));
    });
    PrintRatio("One object moves, share of a 60 Hz frame", moving.share, SHARE);
    std::fprintf(stderr, "%zu allocations in %d frames with a moving object\n", moving.allocations, FRAMES);
}
