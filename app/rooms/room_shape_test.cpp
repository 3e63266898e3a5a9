/*
 * Adds every built-in shape to one home in turn and checks that each room begins on the wall where
 * the one before ended. The home is kept between shapes, so a failure can carry over to those that
 * follow.
 */
#include "app/rooms/room_shape.h"

#include <gtest/gtest.h>

#include "app/commands/job_manager.h"
#include "app/rooms/test_rooms.h"

namespace app::test {

TEST(RoomShapes, GrowTheHomeToTheRight) {
    Home home;
    int edits = 0;
    JobManager::Instance()->onEdited.Add(&home.application.engine, [&] { ++edits; });
    float wall = 0;  // the middle of the one where the home ends
    for (const RoomShape& shape : RoomShape::All()) {
        const int before = edits;
        shape.AddToHome();
        // The room counts as finished only once an edit has been reported, so nothing is measured
        // before that.
        ASSERT_TRUE(home.application.Until([&] { return edits > before; })) << shape.label;

        const auto rooms = Entities(Home::Scene().GetLocations());
        float area = 0, left = 1000, right = -1000;
        for (const engine::Rect& part : shape.InRectangles()) area += part.width * part.height;
        for (const engine::Vector3 corner :
             rooms.back()->GetLocationBehaviour()->GetVerticesPositionInSequence()) {
            left = std::min(left, corner.x);
            right = std::max(right, corner.x);
        }
        // The rectangles come from the inner corners, so their sum is comparable with the room's
        // area inside its walls.
        EXPECT_NEAR(rooms.back()->Area, area, 0.12f) << shape.label;
        EXPECT_NEAR(left, wall, 0.001f) << shape.label << " has no wall in common with the one before";
        wall = right;
    }
    EXPECT_EQ(Home::Scene().GetLocationCount(), static_cast<int>(RoomShape::All().size()));
}

}  // namespace app::test
