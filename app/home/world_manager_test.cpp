/*
 * Checks three answers of the world manager: the middle of the home, the size of the screen and
 * the kind of a wall object. Each test sets up a small case and compares the result with one
 * worked out by hand.
 */
#include "app/home/world_manager.h"

#include <gtest/gtest.h>

#include "app/home/rooms/test_rooms.h"
#include "app/home/shell/wall_visibility.h"

namespace app {
namespace {

using test::Home;

TEST(WorldManagerTest, TheMiddleIsThatOfAllVisibleCorners) {
    Home home;
    // Compares x and z with a tolerance, since the middle comes from divided floats; the height is
    // left out.
    const auto isMiddle = [](float x, float z) {
        const engine::Vector3 center = WorldManager::Instance()->GetRoomCenter();
        return engine::Approximately(center.x, x) && engine::Approximately(center.z, z);
    };
    // Without walls the origin is the answer.
    EXPECT_TRUE(isMiddle(0, 0));
    Location& room = Home::Rectangle(0, 0, 4, 3);
    EXPECT_TRUE(isMiddle(2, 1.5f));

    // Of the corners between two hidden walls nothing is seen.
    for (const int wall : {0, 1}) test::WallOf(room, wall).GetWallVisibility().SetHideWall();
    // The corner at (0, 3) is lost with its two walls. Left are (0, 0), (4, 0) and (4, 3), so x is
    // 8 / 3 and z is 3 / 3.
    EXPECT_TRUE(isMiddle(8.0f / 3, 1));
}

TEST(WorldManagerTest, AnotherHeightAloneIsNoOtherScreen) {
    headless::Application application;
    application.display.shape.size = {800, 600};
    WorldManager& world = *WorldManager::Instance();
    // The width stays, as when a keyboard slides in.
    application.display.shape.size = {800, 300};
    EXPECT_EQ(world.GetScreenRect(), (engine::Rect{0, 0, 800, 600}));
    application.display.shape.size = {600, 800};
    EXPECT_EQ(world.GetScreenRect(), (engine::Rect{0, 0, 600, 800}));
    // The resolution is that of the start and does not follow the turned screen.
    EXPECT_EQ(world.resolutionWidth, 800);
}

TEST(WorldManagerTest, TheFirstKindThatAnyCategoryNamesCounts) {
    using Kind = WallAssetTypes;
    // Several rows pin down the table's order: "ventana" is named first but "puerta" wins, and
    // "relojes" wins over "espejos de pared". Others show that case does not matter and that pared
    // is what remains.
    const std::pair<std::vector<engine::OptionalText>, Kind> cases[] = {
        {{"ventana", "puerta"}, Kind::puerta},
        {{"Puertas de armario empotrado"}, Kind::armario},
        {{"Cortinas", "estores"}, Kind::cortina},
        {{"ESTORES"}, Kind::estor},
        {{"Estanterias de Pared"}, Kind::otros},
        {{"estanterias infantiles de pared"}, Kind::otros},
        {{"espejos de pared", "relojes"}, Kind::otros},
        {{"mesas de escritorio de pared"}, Kind::mesaPared},
        {{"espejos de pared"}, Kind::espejo},
        {{"sofás"}, Kind::pared},
        {{}, Kind::pared},
    };
    for (const auto& [subType, kind] : cases) {
        ObjectJson object;
        object.filters.subType = subType;
        EXPECT_EQ(WorldManager::ParseWallAssetType(object), kind) << (subType.empty() ? "none" : subType[0]);
    }
}

}  // namespace
}  // namespace app
