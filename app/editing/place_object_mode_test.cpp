/*
 * Drives PlaceObjectMode through a running home, with a robot's finger, mouse events and keys. The
 * fixture builds a room, serves the models itself and records usage reports and how often the mode
 * ended. A typical test takes a product, moves it to a point given in metres, which OnScreen turns
 * into a pointer position, and compares Places with what it expects. Undoing the job empties the
 * room for the next case. Frames have to run between the steps, so that the application can act on
 * each of them.
 */
#include "app/editing/place_object_mode.h"

#include "app/catalogue/records/object_vexa.h"
#include "app/commands/job_manager.h"
#include "app/commands/location_installation_job_command.h"
#include "app/commerce/usage_reports.h"
#include "app/core/texts/location_controller.h"
#include "app/editing/edition_manager.h"
#include "app/editing/picking/picker_mode.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/test_products.h"
#include "app/net/test_client.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/cameras/wall_transparency_controller.h"
#include "app/view/scenery.h"
#include "engine/graphics/camera.h"
#include "engine/ui/build.h"
#include "headless/robot.h"

namespace app::test {
namespace {

using engine::PointerEvent;
using engine::Vector2;
using engine::Vector3;

// A room, six metres long and four deep.
constexpr Vector2 FINGER{35, -35};  // from what it carries

// The room's walls run along x 0 and 6 and z 0 and 4, with their faces 0.05 m to either side. The
// products used here are 1 m long, 2 m high and 0.5 m deep, which the expected places rest on.
class PlaceObjectModeTest : public ProductsTest {
protected:
    PlaceObjectModeTest() {
        MakeScenery();
        EditionManager::Instance();
        home.application.Frames(2);
        home.Rectangle(0, 0, 6, 4);
        engine::Scene::Make<WebApi>();
        shop = std::make_unique<TestServer>();  // models still come from the test
        shop->files["model"] = model;
        ConnectionControlManagement::Instance().SetRequestQueue(queue);
        // Answers each request that comes this way with success and an empty object, and keeps the
        // bodies of those meant for the log.
        home.application.network.intercept = [this](const engine::HttpRequest& request) {
            if (request.url.find("loggings") != std::string::npos)
                reports.emplace_back(request.body.begin(), request.body.end());
            return TestNetwork::Answer(200, "{}");
        };
        // Counts every end of the mode, whether something was placed or not.
        PlaceObjectMode::objectPlaced.Add(&listener, [this] { ++ended; });
    }

    // Changes from the plan, in which the tests begin, to the orbit camera. Screen positions taken
    // before this no longer fit.
    void LookAround() {
        auto& cameras = *SceneCameraManager::mainCamera->Get<SceneCameraManager>();
        cameras.SetMode(cameras.orbitController.get(), false, false);
        home.application.Frames(2);
    }
    static Vector2 OnScreen(Vector3 point) {
        const Vector3 place = engine::Camera::Main()->WorldToScreen(point);
        // The third value has no use for a pointer and is dropped.
        return {place.x, place.y};
    }
    // A frame follows each event, so that a press and its release are not seen as one. Button 0 is
    // the left one, 2 the right.
    void Mouse(PointerEvent::Kind kind, Vector2 position, int button = 0) {
        home.application.engine.Receive(PointerEvent{kind, PointerEvent::Tool::Mouse, 0, button, position});
        home.application.Frames();
    }
    // Lists two groups one after the other, so the order need not be that of placing. If the
    // second group has entries, the last place comes from there.
    static std::vector<Vector3> Places() {
        std::vector<Vector3> places;
        for (ObjectEntity* object : Entities(Home::Scene().GetAllFloorAssets()))
            places.push_back(object->Pose().Position());
        for (ObjectEntity* object : Entities(Home::Scene().GetAllFloorAssetsWithoutLocation()))
            places.push_back(object->Pose().Position());
        return places;
    }
    // A model arrives some time after its object is placed, so this lets the application run until
    // the object is shown.
    void WaitFor(ObjectEntity& object) {
        EXPECT_TRUE(home.application.Until([&] { return IsShown(object); }));
    }
    // Only says that nothing is being placed; any other mode counts as idle.
    bool IsIdle() const {
        return EditionManager::Instance()->GetCurrentMode() !=
               EditionManager::Instance()->placeObjectMode.get();
    }

    headless::Robot user{home.application};
    RequestQueue queue{10, [](RequestQueue::Task task) { engine::Routines::Start(std::move(task)); }};
    std::unique_ptr<TestServer> shop;
    std::vector<std::string> reports;  // of what people do
    engine::Object listener;
    int ended = 0;
};

MATCHER_P(IsNear, place, "") {
    // Half a centimetre is fine enough to tell 0.31 from 0.30, the gap of one centimetre that
    // things keep from a wall.
    return Vector3::Distance(arg, place) < 0.005f;
}
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Goes through eight cases, first in the plan and then with the orbit camera, and undoes each one.
TEST_F(PlaceObjectModeTest, AFingerPutsThingsWhereTheyBelong) {
    const auto table = AddProduct("table", {"objeto"});
    const auto box = [](const char* type) {
        auto one = std::make_shared<ObjectVexa>();
        one->type = type;
        one->info.dimensions = {1, 0.5f, 0.5f};
        return one;
    };
    // This table stays for the whole test: it carries the vase, and makes the count two after
    // placing and one after undoing.
    WaitFor(Place(table, {2, 0, 2}));
    const float ceiling = 3.1f;
    struct Case {
        const char* what;
        std::function<void()> take;
        Vector3 at, expected;
    };
    const auto editing = EditionManager::Instance();
    // A table 0.5 m deep at z 0.2 would reach 0.05 m past the line of the wall, so it moves to
    // 0.31: the face at 0.05, a gap of 0.01 and half its depth. End-on, the box needs half its
    // length instead: 0.05 + 0.01 + 0.5 = 0.56. The vase lands on the table's top at 2, and its
    // capital letter must not matter.
    const std::vector<Case> cases{
        {"onto the floor", [&] { editing->SetPlaceObjectMode(table); }, {4, 0, 1}, {4, 0, 1}},
        {"against a wall", [&] { editing->SetPlaceObjectMode(table); }, {4, 0, 0.2f}, {4, 0, 0.31f}},
        {"end-on to a wall",
         [&] { editing->SetPlaceObjectMode(box("cubo suelo")); },
         {0.2f, 0, 1},
         {0.56f, 0, 1}},
        {"onto a table",
         [&] { editing->SetPlaceObjectMode(AddProduct("vase", {"Decoracion"})); },
         {2, 2, 2},
         {2, 2, 2}},
        {"beside it",
         [&] { editing->SetPlaceObjectMode(AddProduct("plant", {"decoracion"})); },
         {4, 0, 3},
         {4, 0, 3}},
        {"under the ceiling",
         [&] { editing->SetPlaceObjectMode(AddProduct("lamp", {"techo"})); },
         {4, ceiling, 1},
         {4, ceiling - 2, 1}},
        {"a box", [&] { editing->SetPlaceObjectMode(box("cubo suelo")); }, {4, 0, 1}, {4, 0, 1}},
        {"a box up there",
         [&] { editing->SetPlaceObjectMode(box("cubo techo")); },
         {4, ceiling, 1},
         {4, ceiling - 0.45f, 1}},
    };
    for (const bool inPlan : {true, false}) {
        if (!inPlan) LookAround();
        for (const Case& one : cases) {
            one.take();
            // Takes hold over free floor, away from the targets, so that the move makes it a drag.
            user.Hold(OnScreen({5, 0, 3}), 0);
            // What is carried lies beside the finger. Adding this offset to the finger puts the
            // thing itself over the target.
            user.MoveTo(OnScreen(one.at) + FINGER);
            user.Release();
            ASSERT_EQ(Places().size(), 2u) << one.what;
            // The newest object is the last in this list, behind the table.
            WaitFor(*Entities(Home::Scene().GetAllFloorAssets()).back());
            // Aimed at from above, a ceiling is met at its roof.
            const float tolerance = !inPlan && one.at.y == ceiling ? 0.2f : 0.005f;
            EXPECT_LT(Vector3::Distance(Places().back(), one.expected), tolerance)
                << one.what << (inPlan ? ", plan" : "");
            home.application.Frames(3);
            EXPECT_TRUE(IsIdle());
            JobManager::Instance()->UndoJob();
            home.application.Frames(3);
            EXPECT_EQ(Places().size(), 1u) << one.what;
        }
    }
    // Eight cases in two views, each ending the mode just once. Undoing adds nothing.
    EXPECT_EQ(ended, 16);
}

// Points at three heights of the far wall, and each must lead to the same foot on the floor.
TEST_F(PlaceObjectModeTest, WhatIsLetGoOnAWallStandsAtItsFootAndNotBehindIt) {
    LookAround();
    // The camera may stand on either side, so the far wall is worked out: seen from the front it
    // is the one at z 4, with its inner face at 3.95.
    const bool isFromFront = engine::Camera::Main()->Pose().Position().z < 2;
    const float wall = isFromFront ? 3.95f : 0.05f, away = isFromFront ? -1 : 1;
    // Half the depth is 0.25. Floor things get another 0.01 from snapping, which gives 3.95 - 0.26
    // = 3.69; decoration isn't snapped and stands flush.
    const std::pair<const char*, float> kinds[] = {{"objeto", 0.26f}, {"decoracion", 0.25f}};
    for (const auto& [kind, distance] : kinds) {
        for (const float height : {0.3f, 1.5f, 2.4f}) {
            EditionManager::Instance()->SetPlaceObjectMode(AddProduct(kind, {kind}));
            user.Hold(OnScreen({3, 0, 2}), 0);
            user.MoveTo(OnScreen({3, height, wall}) + FINGER);
            user.Release();
            home.application.Frames(3);
            EXPECT_THAT(Places(), ElementsAre(IsNear(Vector3{3, 0, wall + away * distance}))) << height;
            JobManager::Instance()->UndoJob();
            home.application.Frames(3);
        }
    }
}

TEST_F(PlaceObjectModeTest, WhatIsLetGoWhereAnInvisibleWallWouldHideItStandsBeforeIt) {
    // A tall, narrow display. The camera is reset for it and given a second to come to rest before
    // positions are taken.
    home.application.display.shape.size = {390, 844};
    LookAround();
    SceneCameraManager::mainCamera->Get<SceneCameraManager>()->ResetCamera();
    home.application.Seconds(1);
    // Pairs of the point aimed at and the place expected. Just behind the far wall, 4.6 and 4.9
    // both come back to 4 - 0.31 = 3.69. Beyond a corner both directions are corrected, to 0.56
    // and 3.69. Points before the near wall or far behind the home stay as they are.
    const std::pair<Vector3, Vector3> cases[] = {
        {{3, 0, 4.6f}, {3, 0, 3.69f}},  {{3, 0, 4.9f}, {3, 0, 3.69f}},  {{-0.4f, 0, 4.6f}, {0.56f, 0, 3.69f}},
        {{3, 0, -0.6f}, {3, 0, -0.6f}}, {{-0.8f, 0, 2}, {0.56f, 0, 2}}, {{3, 0, 7}, {3, 0, 7}},
    };
    for (const auto& [at, expected] : cases) {
        EditionManager::Instance()->SetPlaceObjectMode(AddProduct("table", {"objeto"}));
        home.application.Frames(2);
        user.Hold(OnScreen({3, 0, 2}), 0);
        user.MoveTo(OnScreen(at) + FINGER);
        user.Release();
        home.application.Frames(3);
        EXPECT_THAT(Places(), ElementsAre(IsNear(expected))) << at.x << " " << at.z;
        JobManager::Instance()->UndoJob();
        home.application.Frames(3);
    }
}

// Tells a slip over the wall's edge from a wish to put something outside.
TEST_F(PlaceObjectModeTest, WhatIsCarriedOutOfTheHomeStandsThereUnlessTheWallIsMeant) {
    // Distances outwards from the middle of the near wall; a negative one is inside. At 0.07 the
    // wall itself is meant, so the bench stands indoors. At 0.4 its edge is at 0.15, only 0.1 from
    // the outer face, and it snaps to 0.31. At 0.6 that gap is 0.3, and it stays.
    const std::pair<float, float> cases[] = {{0.07f, -0.31f}, {0.2f, 0.31f}, {0.4f, 0.31f}, {0.6f, 0.6f}};
    for (const bool inPlan : {true, false}) {
        if (!inPlan) LookAround();
        // The near wall, which is looked through.
        const bool isFromFront = engine::Camera::Main()->Pose().Position().z < 2;
        // Turns a distance into a point before whichever wall is nearer to the camera, so that the
        // same numbers serve both sides.
        const auto outwards = [&](float way) { return Vector3{3, 0, isFromFront ? -way : 4 + way}; };
        for (const auto& [at, expected] : cases) {
            EditionManager::Instance()->SetPlaceObjectMode(AddProduct("bench", {"objeto"}));
            home.application.Frames(2);
            user.Hold(OnScreen({3, 0, 2}), 0);
            user.MoveTo(OnScreen(outwards(at)) + FINGER);
            user.Release();
            home.application.Frames(3);
            EXPECT_THAT(Places(), ElementsAre(IsNear(outwards(expected)))) << at << (inPlan ? ", plan" : "");
            JobManager::Instance()->UndoJob();
            home.application.Frames(3);
        }
    }
}

// Taking something must make the walls in the way see-through at once, and giving it up must bring
// them back.
TEST_F(PlaceObjectModeTest, NoWallStandsBeforeTheFloorThatSomethingIsCarriedTo) {
    LookAround();
    auto& eye = SceneCameraManager::mainCamera->pose;
    eye.SetRotation(engine::Quaternion::Euler(60, 30, 0));
    // Twelve metres back from the middle of the room at 60 degrees: about 10.4 m up and 6 m to the
    // side.
    eye.SetPosition(Vector3{3, 0, 2} - eye.Forward() * 12);
    // See-through walls don't count, even if they stand in the line of sight.
    const auto isHidden = [&](Vector3 place) {
        const auto walls = Entities(Home::Scene().GetWalls());
        return std::any_of(walls.begin(), walls.end(), [&](const WallEntity* wall) {
            return !wall->GetWallVisibility().m_isWallTransparent &&
                   WallTransparencyController::Hides(*wall, place, eye.Position());
        });
    };
    // The camera was moved by hand, so the walls have to be judged again from its new position.
    SceneCameraManager::mainCamera->Get<SceneCameraManager>()->LookAgain();
    const Vector3 behindWall{3, 0, 0.5f};
    // Without this the next check would prove nothing, as the place might have been in view all
    // along.
    EXPECT_TRUE(isHidden(behindWall)) << "steep views look over the walls";
    EditionManager::Instance()->SetPlaceObjectMode(AddProduct("table", {"objeto"}));
    EXPECT_FALSE(isHidden(behindWall));
    user.PressKey("Escape");
    EXPECT_TRUE(isHidden(behindWall));
}

// Follows a lamp through giving up, a refusal, both ways to cancel and a click that places it.
TEST_F(PlaceObjectModeTest, AMouseKeepsWhatMayNotStandThereUntilAClick) {
    // The first use creates it, and it has to exist before the placing that it reports.
    UsageReports::Instance();
    auto& panel = engine::Canvas::Make("Panel", 1);
    auto& image = engine::Scene::Make<engine::Image>("Side", &panel);
    // Gives the pointer a piece of interface to be over, apart from the room.
    image.Element().SetSize({200, 200});
    const Vector2 overPanel = image.Element().OnScreen().Center(), inRoom = OnScreen({1, 0, 1});
    const Vector2 outside = OnScreen({-1, 0, 1});
    const auto lamp = AddProduct("lamp", {"techo"});
    // Presses on the panel, takes the lamp and lets go at the place, as when dragging out of a
    // list. True means that the lamp is still carried.
    const auto carryTo = [&](Vector2 place) {
        Mouse(PointerEvent::Kind::Down, overPanel);
        EditionManager::Instance()->SetPlaceObjectMode(lamp);
        Mouse(PointerEvent::Kind::Move, place);
        Mouse(PointerEvent::Kind::Up, place);
        return !IsIdle();
    };
    // Supplies the words for the hint, so that the test can look for them on the screen.
    LocationController texts([](auto) {});
    texts.ProcessCurrentLocations("id,english\nHINT_36,Drag it to a ceiling\n");
    // Let go over the panel, the lamp is given up, and no hint follows.
    EXPECT_FALSE(carryTo(overPanel)) << "thought better of it";
    EXPECT_FALSE(user.Sees("Drag it to a ceiling"));
    EXPECT_TRUE(carryTo(outside)) << "no ceiling there";
    EXPECT_TRUE(user.Sees("Drag it to a ceiling"));
    user.PressKey("Escape");
    EXPECT_TRUE(IsIdle());
    EXPECT_TRUE(carryTo(outside));
    // The right button gives up what a failed drop has left in the hand, as Escape did before.
    Mouse(PointerEvent::Kind::Down, inRoom, 2);
    Mouse(PointerEvent::Kind::Up, inRoom, 2);
    EXPECT_TRUE(IsIdle());
    EXPECT_THAT(Places(), IsEmpty());

    // Refused outside, the lamp follows the mouse into the room, and an ordinary click there
    // places it.
    EXPECT_TRUE(carryTo(outside));
    Mouse(PointerEvent::Kind::Move, inRoom);
    Mouse(PointerEvent::Kind::Down, inRoom);
    Mouse(PointerEvent::Kind::Up, inRoom);
    EXPECT_TRUE(IsIdle());
    EXPECT_EQ(Places().size(), 1u);
    home.application.Frames(2);
    // Exactly one report for the whole test: the lamps that were given up leave none.
    EXPECT_THAT(reports, ElementsAre(AllOf(HasSubstr(R"("projectId":"Auto Guardado")"),
                                           HasSubstr("addObject"), HasSubstr(R"("unitPrice":"N/D")"))));
}

// Compares a box that can't fit, a table that does and a plant for which walls don't matter.
TEST_F(PlaceObjectModeTest, NothingIsLeftInAWallButDecoration) {
    const auto longer = std::make_shared<ObjectVexa>();  // than the room
    longer->type = "cubo suelo";
    // Seven metres in a room of six: wherever it stands along x, it reaches into a wall.
    longer->info.dimensions = {7, 0.5f, 0.5f};
    const Vector2 onWall = OnScreen({3, 0, 0}), inRoom = OnScreen({3, 0, 1});
    const auto click = [&](Vector2 place) {
        Mouse(PointerEvent::Kind::Move, place);
        Mouse(PointerEvent::Kind::Down, place);
        Mouse(PointerEvent::Kind::Up, place);
    };
    EditionManager::Instance()->SetPlaceObjectMode(longer);
    click(inRoom);
    EXPECT_FALSE(IsIdle()) << "still in the hand";
    EXPECT_THAT(Places(), IsEmpty());
    // Takes the place of the box still in the hand, without cancelling first.
    EditionManager::Instance()->SetPlaceObjectMode(AddProduct("table", {"objeto"}));
    click(inRoom);
    // A metre from the wall nothing snaps, so the table stands exactly where it was clicked.
    EXPECT_THAT(Places(), ElementsAre(IsNear(Vector3{3, 0, 1})));

    EditionManager::Instance()->SetPlaceObjectMode(AddProduct("plant", {"decoracion"}));
    click(onWall);
    // Only the count is checked: the plant is accepted at the middle line of the wall, where the
    // box check would refuse a table.
    EXPECT_EQ(Places().size(), 2u);
}

// A second room is undone while a table is in the hand, and its walls must be forgotten with it.
TEST_F(PlaceObjectModeTest, AWallThatGoesMeanwhileHoldsNothing) {
    JobManager::Instance()->AddJob(std::make_shared<LocationInstallationJobCommand>(
        LocationDataBuilder::CreateLocationData({{1, 0, -3}, {1, 0, -1.5f}, {5, 0, -1.5f}, {5, 0, -3}})));
    home.application.Frames(2);
    EditionManager::Instance()->SetPlaceObjectMode(AddProduct("table", {"objeto"}));
    JobManager::Instance()->UndoJob();
    home.application.Frames(2);
    // The gone wall ran along z -1.5 with its face at -1.45. The table's edge would be at -1.35,
    // near enough to snap it to -1.19, so staying at -1.1 shows that the walls were read again.
    user.TapAt(OnScreen({3, 0, -1.1f}));
    EXPECT_THAT(Places(), ElementsAre(IsNear(Vector3{3, 0, -1.1f})));
}

// Uses the point below the camera, and the room in view if that point lies beside it.
TEST_F(PlaceObjectModeTest, WithoutAPointerThingsGoToTheMiddleOfWhatIsSeen) {
    const auto editing = EditionManager::Instance();
    const auto placeAt = [&](Vector3 middle, const char* kind) {
        // Puts the camera ten metres above the point, which makes this the middle of the view.
        engine::Camera::Main()->Pose().SetPosition({middle.x, 10, middle.z});
        editing->SetPlaceObjectMode(AddProduct(kind, {kind}));
        editing->PlaceInView();
        home.application.Frames(2);
        EXPECT_TRUE(IsIdle());
    };
    // Leaves the mouse over another part of the floor, where nothing must be placed.
    Mouse(PointerEvent::Kind::Move, OnScreen({5, 0, 3}));
    placeAt({2, 0, 2}, "objeto");
    ASSERT_THAT(Places(), ElementsAre(IsNear(Vector3{2, 0, 2})));
    // What has been placed is selected afterwards.
    EXPECT_EQ(editing->m_pickerMode->GetSelectedEntity(), Entities(Home::Scene().GetAllFloorAssets()).back());
    // No ceiling is there, so the lamp is given up and the count stays at one.
    placeAt({-30, 0, 2}, "techo");
    EXPECT_EQ(Places().size(), 1u) << "not under the sky";
    // One point is outside and one in the wall; both lead to the middle of the room. The table at
    // x 2 ends at 2.5, just where one at x 3 begins, so that place is free.
    for (const Vector3 besideRoom : {Vector3{-2, 0, 2}, {3, 0, 0}}) {
        placeAt(besideRoom, "objeto");
        EXPECT_THAT(Places().back(), IsNear(Vector3{3, 0, 2})) << "it is in view, and meant";
        JobManager::Instance()->UndoJob();
        home.application.Frames(2);
    }
}

// Places three tables and two vases with the camera over the same point, so that each has to make
// way for those before it.
TEST_F(PlaceObjectModeTest, WithoutAPointerThingsGoBesideWhatStandsThere) {
    const auto place = [&](const std::shared_ptr<ObjectJson>& product) {
        engine::Camera::Main()->Pose().SetPosition({3, 10, 2});
        EditionManager::Instance()->SetPlaceObjectMode(product);
        EditionManager::Instance()->PlaceInView();
        home.application.Frames(2);
        WaitFor(*Entities(Home::Scene().GetAllFloorAssets()).back());
        return Places().back();
    };
    const auto table = AddProduct("table", {"objeto"}), vase = AddProduct("vase", {"decoracion"});
    const Vector3 middle = place(table);
    // Kept as steps from the first table, so that the third pair below compares the two later ones
    // with each other.
    const Vector3 second = place(table) - middle, third = place(table) - middle;
    for (const Vector3 way : {second, third, third - second}) {
        // Tables of 1 by 0.5 m are clear of each other if their middles are 1 m apart in x or 0.5
        // m in z. Three centimetres are allowed for, and 1.5 m keeps them close by.
        EXPECT_TRUE(std::fabs(way.x) > 0.97f || std::fabs(way.z) > 0.47f) << way.x << " " << way.z;
        EXPECT_LT(way.Length(), 1.5f);
    }
    // The table is 2 m high, and decoration goes on top of it.
    EXPECT_THAT(place(vase), IsNear(middle + Vector3::Up() * 2));
    const Vector3 nextVase = place(vase);
    // On top of the first vase it would stand at 2 + 2 = 4.
    EXPECT_NE(nextVase.y, 4) << "not on the other one";
}

TEST_F(PlaceObjectModeTest, PlacingCanBeUndoneWhileTheModelIsOnItsWay) {
    // Holds the model back, so that the object exists while its shape is still to come.
    shop->held = {"model"};
    EditionManager::Instance()->SetPlaceObjectMode(AddProduct("table", {"objeto"}));
    user.TapAt(OnScreen({1, 0, 1}));
    home.application.Frames(2);
    ASSERT_THAT(Places(), ElementsAre(IsNear(Vector3{1, 0, 1})));
    JobManager::Instance()->UndoJob();
    home.application.Frames(2);
    EXPECT_THAT(Places(), IsEmpty());
    // The model arrives after its object was undone, and must not bring it back.
    shop->Release("model");
    home.application.Frames(2);
    EXPECT_THAT(Places(), IsEmpty());
    JobManager::Instance()->RedoJob();
    home.application.Frames(2);
    EXPECT_THAT(Places(), ElementsAre(IsNear(Vector3{1, 0, 1})));
    // After redoing, the object must not only be there but also get its model.
    WaitFor(*Entities(Home::Scene().GetAssets()).front());
}

}  // namespace
}  // namespace app::test
