// A frame in which a cupboard is dragged through a home of 12 rooms, 60 walls and 300 objects, with all that
// follows it: walls that it falls against, its outline, and the distances to walls and neighbours.
#include "app/commands/job_manager.h"
#include "app/editing/dragging/object_collision_controller.h"
#include "app/editing/dragging/object_transform_controller.h"
#include "app/editing/edition_manager.h"
#include "app/editing/measures/object_to_object_distance_controller.h"
#include "app/editing/measures/object_wall_distance_controller.h"
#include "app/home/objects/object_3d_entity.h"
#include "app/home/objects/object_3d_entity_builder.h"
#include "app/home/rooms/test_rooms.h"
#include "app/view/scenery.h"
#include "bench/ratios.h"
#include "engine/graphics/camera.h"
#include "headless/robot.h"

namespace {

using engine::Vector3;

// Drags one cupboard with a simulated pointer through a furnished home and prints the best time of
// a frame. Main first builds the rooms and waits until the model of the last cupboard is visible,
// then hands that cupboard to the controllers for moving, collisions and distances. After that the
// pointer takes hold of it and moves 300 times, each move timed on its own. A last check makes
// sure that the cupboard left its place.
constexpr int ROOMS = 12, OBJECTS_A_ROOM = 25, FRAMES = 300;
constexpr float WIDTH = 6, DEPTH = 5;
constexpr double SCREEN_FRAME = 1.0 / 60;

// With a corner cut off: five walls.
void BuildRoom(Vector3 at) {
    // The corner at (6, 0, 0) gives way to (6, 0, 1) and (5, 0, 0).
    app::test::Home::Build({at, at + Vector3{0, 0, DEPTH}, at + Vector3{WIDTH, 0, DEPTH},
                            at + Vector3{WIDTH, 0, 1}, at + Vector3{WIDTH - 1, 0, 0}});
}

}  // namespace

int main() {
    app::test::Home home;
    // A box in the OBJ format, 0.6 wide, 1 high and 0.4 deep, standing on the floor around its
    // origin. That agrees with the 600, 1000 and 400 of the product.
    const std::string cupboard =
        "v -.3 0 -.2\nv .3 0 -.2\nv .3 0 .2\nv -.3 0 .2\nv -.3 1 -.2\nv .3 1 -.2\nv .3 1 .2\nv -.3 1 .2\n"
        "f 1 2 3 4\nf 1 5 6 2\nf 2 6 7 3\nf 3 7 8 4\nf 4 8 5 1\nf 8 7 6 5\n";
    home.server.files["model"] = {cupboard.begin(), cupboard.end()};
    const auto product = app::test::Product("objeto", 600, 1000, 400);
    product->low.model3D_id = "model";

    app::MakeScenery();
    app::EditionManager::Instance();
    app::Object3dEntity* dragged = nullptr;
    for (int room = 0; room < ROOMS; ++room) {
        // Rows of four around the origin: room 11 begins at (6, 0, 5).
        const Vector3 at{static_cast<float>(room % 4 - 2) * WIDTH, 0,
                         static_cast<float>(room / 4 - 1) * DEPTH};
        BuildRoom(at);
        for (int i = 0; i < OBJECTS_A_ROOM; ++i) {
            const Vector3 place{0.7f + static_cast<float>(i % 5), 0, 1.3f + 0.7f * static_cast<float>(i / 5)};
            // Overwritten by each object, so the last one of the last room is dragged, which
            // starts at (10.7, 0, 9.1).
            dragged = &app::Object3dEntityBuilder().InstantiateAsset3dEntity(product, at + place, {});
        }
    }
    // The renderer may still be null while the model is on its way, so it is checked first.
    home.application.Until([&] { return dragged->m_meshRenderer && dragged->m_meshRenderer->IsEnabled(); });
    home.application.Seconds(4);

    app::ObjectTransformController::Instance()->SetSelectedObject(*dragged);
    app::ObjectCollisionController::Instance()->SetCollisionsToObject(*dragged);
    app::ObjectWallDistanceController::Instance()->SetAssetDistances(*dragged);
    app::ObjectToObjectDistanceController::Instance()->SetAssetSelected(*dragged);
    app::ObjectToObjectDistanceController::Instance()->isEnabled = true;

    const Vector3 start = dragged->Pose().Position();
    // The pointer has to go down where the camera shows the cupboard, or it would hold something
    // else.
    const Vector3 grip = engine::Camera::Main()->WorldToScreen(start);
    headless::Robot user(home.application);
    user.Hold({grip.x, grip.y}, 0);
    double best = 1;
    for (int i = 0; i < FRAMES; ++i) {
        const double begin = CpuSeconds();
        // The goal differs from one frame to the next, so there is always something to move: 20 to
        // 69 to the side and 0 to 6 up or down, with a jump back after 50 frames.
        user.MoveTo({grip.x - 20 - static_cast<float>(i % 50), grip.y + static_cast<float>(i % 7)});
        best = std::min(best, CpuSeconds() - begin);
    }
    // Frames in which the pointer misses the cupboard would look cheap, so they must not pass for
    // a result.
    if (dragged->Pose().Position() == start) throw std::runtime_error("Nothing was dragged");
    std::fprintf(stderr, "A frame of dragging furniture takes %.0f µs\n", best * 1e6);
    PrintRatio("Dragging furniture among 300 objects, share of a frame", best / SCREEN_FRAME, 0.1);
}
