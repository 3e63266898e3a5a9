#include "app/editing/building/room_shape.h"

#include <gtest/gtest.h>

#include "app/commands/job_manager.h"
#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/rooms/test_rooms.h"

namespace app::test {

TEST(RoomShapes, GrowTheHomeToAllSides) {
    Home home;
    int edits = 0;
    JobManager::Instance()->onEdited.Add(&home.application.engine, [&] { ++edits; });
    engine::Bounds all;
    for (const RoomShape& shape : RoomShape::All()) {
        const int before = edits;
        shape.AddToHome();
        ASSERT_TRUE(home.application.Until([&] { return edits > before; })) << shape.label;

        const auto rooms = Entities(Home::Scene().GetLocations());
        float area = 0;
        for (const engine::Rect& part : shape.InRectangles()) area += part.width * part.height;
        EXPECT_NEAR(rooms.back()->Area, area, 0.12f) << shape.label;
        EXPECT_EQ(rooms.back()->GetContainer(), nullptr);
        const auto& walls = rooms.back()->GetLocationBehaviour()->GetWallList();
        const bool isJoined = std::any_of(walls.begin(), walls.end(), [](const auto& wall) {
            return !WallMergedEntityComponent::GetMergedWalls(*wall).empty();
        });
        EXPECT_EQ(isJoined, rooms.size() > 1) << shape.label;
        for (const auto& corner : rooms.back()->GetLocationBehaviour()->GetVerticesPositionInSequence())
            all.Include(corner);
    }
    EXPECT_EQ(Home::Scene().GetLocationCount(), static_cast<int>(RoomShape::All().size()));
    EXPECT_LT(std::max(all.Size().x, all.Size().z), 2 * std::min(all.Size().x, all.Size().z)) << "no train";
}

TEST(RoomShapes, LeaveWindowsTheirView) {
    Home home;
    Location& room = home.Rectangle(0, 0, 4, 4);
    const engine::Vector3 middles[] = {{0, 0.9f, 2}, {2, 0.9f, 4}, {4, 0.9f, 2}};
    for (const int wall : {0, 1, 2})
        Hang(Product("ventana", 1000, 1000, 100), WallOf(room, wall), middles[wall]);
    RoomShape::All().front().AddToHome();
    ASSERT_TRUE(home.application.Until([] { return Home::Scene().GetLocationCount() == 2; }));
    EXPECT_LT(Entities(Home::Scene().GetLocations()).back()->GetLocationBehaviour()->GetLocationCenter().z,
              0);
}

}  // namespace app::test
