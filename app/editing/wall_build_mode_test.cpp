/*
 * Tests that measurements follow the edits of a home for as long as the construction mode lasts,
 * and that the ball finds grid, walls and doors. The first test goes through the mode and the job
 * manager; the second moves the ball directly, without the mode.
 */
#include "app/editing/wall_build_mode.h"

#include <gtest/gtest.h>

#include "app/commands/job_manager.h"
#include "app/editing/building/room_shape.h"
#include "app/editing/building/vertex_ball.h"
#include "app/editing/edition_manager.h"
#include "app/home/plan/plan_sign.h"
#include "app/home/rooms/test_rooms.h"
#include "app/home/shell/wall_entity.h"
#include "app/placement/home_plan.h"
#include "app/view/test_view.h"

namespace app::test {
namespace {

using engine::Vector2;
using engine::Vector3;

// The server is declared first, so it is there before the view and outlives it.
struct ConstructionMode : testing::Test {
    TestServer server;
    TestView view;

    // Of walls that show their lengths.
    static size_t Measured() {
        size_t count = 0;
        for (const WallEntity& wall : Home::Scene().GetWalls()) count += wall.m_wallLenght->IsActive();
        return count;
    }
};

TEST_F(ConstructionMode, ShowsTheMeasuresOfAllRoomsThatThereAre) {
    Home::Rectangle(0, 0, 3, 3);
    const auto editing = EditionManager::Instance();
    editing->SetMode(*editing->m_wallBuildMode);
    EXPECT_EQ(Measured(), 4u);
    RoomShape::All().front().AddToHome();
    ASSERT_TRUE(view.application.Until([] { return Home::Scene().GetLocationCount() == 2; }));
    view.application.Frames(2);
    // The walls of the added room are measured without entering the mode again, because each edit
    // makes it look at the home anew.
    EXPECT_EQ(Measured(), Entities(Home::Scene().GetWalls()).size());
    JobManager::Instance()->UndoJob();
    view.application.Frames(2);
    view.user.PressKey("Escape");
    // The room returns after the mode has ended. Its walls must stay without lengths, which fails
    // if the mode still listens.
    JobManager::Instance()->RedoJob();
    view.application.Frames(2);
    ASSERT_EQ(Home::Scene().GetLocationCount(), 2);
    EXPECT_EQ(Measured(), 0u);
}

TEST_F(ConstructionMode, TheBallFallsIntoPlace) {
    // A wall from (0.2, 5) to (4.2, 5), with a door of 0.8 m in its middle.
    Location& room = Home::Rectangle(0.2f, 5, 4, 3);
    WallEntity& near = WallOf(room, 3);
    // The door is centred at x = 2.2 and so reaches from 1.8 to 2.6. The cases at 2.67 and 2.72
    // put the margin beside it between 0.07 and 0.12 m.
    Hang(Product("puerta", 800, 800, 100), near, {2.2f, 0, 5.05f});
    auto& ball = *VertexBall::Instance();
    ball.SetHome(HomePlan(Home::Scene()).outlines);
    const struct {
        Vector2 pointer, ball;
        bool isTouching;
    } cases[] = {
        {{1.42f, -1.42f}, {1.5f, -1.5f}, false},                                         // the grid
        {{1.38f, 1.25f}, {1.38f, 1.25f}, false}, {{1.3f, 4.8f}, {1.3f, 5}, false},       // the wall
        {{1.3f, 4.75f}, {1.3f, 4.75f}, false},   {{4.3f, 4.85f}, {4.3f, 4.85f}, false},  // beyond its end
        {{1.73f, 4.82f}, {1.73f, 5}, true},  // the door, with a margin
        {{2.67f, 5.2f}, {2.67f, 5}, true},       {{2.72f, 5.2f}, {2.72f, 5}, false},
    };
    for (const auto& [pointer, place, isTouching] : cases) {
        // The second number of a case is the depth z on the plan, not a height.
        ball.UpdatePosition({pointer.x, 0, pointer.y});
        const Vector3 now = ball.GetVertexBallPosition();
        EXPECT_NEAR(now.x, place.x, 0.001f) << pointer.x << " " << pointer.y;
        EXPECT_NEAR(now.z, place.y, 0.001f) << pointer.x << " " << pointer.y;
        EXPECT_EQ(ball.IsTouchingAnWallAsset(), isTouching) << pointer.x << " " << pointer.y;
    }
}

}  // namespace
}  // namespace app::test
