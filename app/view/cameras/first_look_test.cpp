/*
 * Builds homes out of rectangles, has the orbit camera take its first look at them and judges the
 * pose that comes out. Rays from the floor to the eye measure how much of a room is seen. Each
 * test raises editorModeOnEvent before it enters the orbit mode, because that marks the home as
 * new, and the first look needs a new home that has walls. Frames run in between, so that the
 * scene and the camera have caught up before anything is measured.
 */
#include "app/view/cameras/first_look.h"

#include <gtest/gtest.h>

#include "app/core/broker_event_manager.h"
#include "app/home/rooms/test_rooms.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"
#include "app/ui/free_view.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/pan_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/cameras/show_360_camera_controller.h"
#include "app/view/scenery.h"
#include "engine/graphics/camera.h"
#include "engine/physics/physics.h"

namespace app::test {
namespace {

using engine::Vector2;
using engine::Vector3;

struct Room {
    float x, z, width, depth;
};

// As the picture is in the end, with the walls that have faded.
float ShareOfFloorSeen(const Room& room, Vector3 eye) {
    int seen = 0;
    constexpr int SIDE = 8;
    // The points are the centres of an 8 by 8 grid. In a room of 4 by 3, i = 10 is column 2 and
    // row 1, so 1.25 m and 0.5625 m from the corner.
    for (int i = 0; i < SIDE * SIDE; ++i) {
        const Vector3 place{room.x + room.width * (i % SIDE + 0.5f) / SIDE, 0.01f,
                            room.z + room.depth * (i / SIDE + 0.5f) / SIDE};
        const Vector3 way = eye - place;
        std::array<engine::Hit, 64> buffer;
        const auto hits = engine::Physics::RaycastAll({place, way.Normalized()}, buffer, way.Length(),
                                                      engine::Layers::Mask({"WallFace"}));
        // Faded walls don't hide a point, but a single solid one does. A ray that hits nothing
        // counts as seen, too, since all_of is true for no hits.
        seen += std::all_of(hits.begin(), hits.end(), [](const engine::Hit& hit) {
            return hit.object->GetAbove<WallEntity>()->GetWallVisibility().m_isWallTransparent;
        });
    }
    return static_cast<float>(seen) / (SIDE * SIDE);
}

TEST(FirstLook, ShowsHalfOfEveryFloorWithTheHomeInTheMiddle) {
    const std::vector<std::vector<Room>> homes{
        {{0, 0, 4, 3}},
        {{0, 0, 6, 4}, {6, 0, 4, 4}, {0, 4, 3, 3}, {3, 4, 2, 3}, {5, 4, 5, 3}},
        {{0, 0, 3, 9}, {3, 0, 4, 3}, {3, 3, 2, 2}, {3, 5, 4, 4}},
    };
    for (const auto& rooms : homes) {
        for (const Vector2 size : {Vector2{1440, 900}, {768, 1024}, {390, 844}, {844, 390}}) {
            Home home;
            SceneCameraManager& camera = MakeScenery();
            home.application.display.shape.size = size;
            for (const Room& room : rooms) Home::Rectangle(room.x, room.z, room.width, room.depth);
            BrokerEventManager::editorModeOnEvent.Raise();
            home.application.Frames(2);
            camera.SetMode(camera.orbitController.get(), false, true);
            // Long enough for the camera to arrive; on its way it would be measured from the wrong
            // place.
            home.application.Seconds(3);
            for (const Room& room : rooms) {
                // Of 64 points, 29 have to be seen: 28 would be a share of 0.4375.
                EXPECT_GE(ShareOfFloorSeen(room, camera.Pose().Position()), 0.45f)
                    << room.width << " x " << room.depth << " of " << rooms.size() << " at " << size.x;
            }
        }
    }
}

// From the other side, one would see into it a little better.
TEST(FirstLook, DoesntTurnTheHomeRoundForACloset) {
    Home home;
    SceneCameraManager& camera = MakeScenery();
    Home::Rectangle(0, 0, 5, 5);
    Home::Rectangle(1, 3, 2.4f, 1.4f);
    BrokerEventManager::editorModeOnEvent.Raise();
    camera.SetMode(camera.orbitController.get(), false, false);
    home.application.Frames(2);
    // Looking toward larger z is how the plan is turned; from the other side this would be
    // negative.
    EXPECT_GT(camera.Pose().Forward().z, 0);
    EXPECT_LT(camera.Pose().EulerAngles().x, 60);
}

// Entering the orbit mode while there are no walls must not use up the first look. The home stays
// new until the mode is entered with a room in it.
TEST(FirstLook, WaitsUntilThereIsAHomeToLookAt) {
    Home home;
    SceneCameraManager& camera = MakeScenery();
    BrokerEventManager::editorModeOnEvent.Raise();
    camera.SetMode(camera.show360Controller.get(), false, false);
    home.application.Frames(2);
    camera.SetMode(camera.orbitController.get(), true, false);
    camera.SetMode(camera.panController.get(), false, false);
    const Room room{6, 5, 5, 4};
    Home::Rectangle(room.x, room.z, room.width, room.depth);
    home.application.Frames(2);
    camera.SetMode(camera.orbitController.get(), false, false);
    // The middle of the room, 6 + 5 / 2 and 5 + 4 / 2, one metre up.
    const Vector3 middle = engine::Camera::Main()->WorldToScreen({8.5f, 1, 7});
    const Vector2 size = home.application.display.shape.size;
    EXPECT_NEAR(middle.x, size.x / 2, size.x / 4);
    EXPECT_NEAR(middle.y, size.y / 2, size.y / 4);
    EXPECT_GE(ShareOfFloorSeen(room, camera.Pose().Position()), 0.45f);
}

}  // namespace
}  // namespace app::test
