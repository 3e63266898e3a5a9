/*
 * Checks how high things are mounted and how a carried thing is hung, refused or given up, in a
 * home with two rooms side by side. Carry puts a product into the hand and holds the button down
 * over a point, and Release then drops it there; PlaceInView does without the pointer. The outcome
 * is read from the newest wall object, the number of steps to undo and the hints on screen. Tests
 * that loop over cases undo what they placed, so that the next one finds the wall as it was.
 */
#include "app/editing/place_wall_object_mode.h"

#include "app/catalogue/records/object_vexa.h"
#include "app/editing/picking/picker_mode.h"
#include "app/home/objects/mounting_height.h"
#include "app/home/rooms/wall_type_controller.h"
#include "app/placement/placement_ghost.h"
#include "app/placement/test_wall_objects.h"
#include "app/ui/events/browser_events.h"

namespace app::test {
namespace {

using engine::Vector2;
using engine::Vector3;
using Tool = engine::PointerEvent::Tool;

TEST(MountingHeightTest, IsUsualForTheKindAndFitsTheWall) {
    struct Case {
        std::vector<engine::OptionalText> subType;
        float height, wall;  // in metres
        float bottom;
        bool fits = true;
        const char* type = "object";
    };
    // The bottoms follow from height and wall: a picture of 0.5 on a wall of 1.5 ends at 0.95 +
    // 0.5 = 1.45, just below the top, and one of 2.6 on 2.5 is centred at (2.5 - 2.6) / 2 = -0.05.
    // Where fits is false, the bottom isn't compared.
    const std::vector<Case> cases{
        {{"pared"}, 0.5f, 2.5f, 1.4f},
        {{"pared", "Televisores"}, 0.6f, 2.5f, 0.4f},
        {{"iluminacion"}, 0.3f, 2.5f, 1.5f},
        {{"pared", "cortinas"}, 2.3f, 3.2f, 0},
        {{"pared", "espejos de pared"}, 2.2f, 3.2f, 0},
        {{"pared", "objetos de pared flotantes"}, 0.5f, 2.5f, 0.2f},
        {{"pared", "armario empotrado"}, 2.4f, 3.2f, 0, true, "constructiveObject"},
        {{"pared", "cuadros"}, 0.5f, 1.5f, 0.95f},
        {{"pared", "cuadros"}, 2.6f, 2.5f, -0.05f},
        {{"pared", "cuadros"}, 4.9f, 2.5f, -0.05f, false},
        {{"puerta"}, 2.6f, 2.5f, 0},
        {{"puerta"}, 4.9f, 2.5f, 0, false},
        {{"ventana"}, 1.2f, 3.2f, 0.9f},
        {{"ventana", "ventana mirador con persiana"}, 2, 3.2f, 0.1f},
        {{"ventana", "Ventana escalable"}, 1.95f, 3.2f, 0.5f},
        {{"ventana", "Ventana escalable"}, 2.95f, 3.2f, 0.1f},
        {{"ventana"}, 3.1f, 2.5f, -0.65f, false},
        {{"ventana"}, 1.2f, 1, -0.25f, false},
    };
    for (const Case& one : cases) {
        ObjectJson product;
        product.type = one.type;
        product.filters.subType = one.subType;
        product.info.dimensions =
            product.info.newDimensions = {.height = one.height * 1000, .length = 1000, .width = 100};
        const MountingHeight height = MountingHeight::Of(product, one.wall);
        SCOPED_TRACE(one.subType.back() + ", " + std::to_string(one.height));
        EXPECT_EQ(height.fits, one.fits);
        if (one.fits) EXPECT_NEAR(height.bottom, one.bottom, 1e-3f);
    }
}

// Counts in told how often objectPlaced is raised, which happens for a placed thing and a
// cancelled one alike.
class PlaceWallObjectModeTest : public WallObjectsTest {
protected:
    PlaceWallObjectModeTest() {
        PlaceWallObjectMode::objectPlaced.Add(&listener, [this] { ++told; });
        user.tool = Tool::Mouse;
    }

    // Leaves the button held, so that a test can look at the state before the drop and then
    // release, move on or cancel.
    void Carry(const std::shared_ptr<ObjectJson>& product, Vector3 to) {
        EditionManager::Instance()->SetPlaceWallAssetMode(product);
        user.Hold({200, 200}, 0.1);
        user.MoveTo(OnScreen(to));
    }
    bool IsCarrying() const {
        const auto& modes = *EditionManager::Instance();
        return modes.GetCurrentMode() == modes.placeWallObjectMode.get();
    }
    // The newest one in the two rooms.
    WallObjectEntity* Placed() const {
        // The last object met wins, so one in the neighbour room goes before those in the first
        // room; null while nothing hangs.
        WallObjectEntity* newest = nullptr;
        for (const Location* one : {&room, &neighbour}) {
            for (ObjectEntity& object : one->_sceneLocationNode->AllTypesOfWallObjects())
                newest = &static_cast<WallObjectEntity&>(object);
        }
        return newest;
    }

    engine::Object listener;
    int told = 0;
};

TEST_F(PlaceWallObjectModeTest, HangsThingsWhereTheyAreDropped) {
    enum View { PLAN, ABOVE, INSIDE };
    struct Case {
        const char *what, *kind;
        Vector3 size, to, expected;
        WallEntity* wall;
        View view = PLAN;
    };
    // The left wall is at x = 0 and the far one at z = 4, with faces 0.05 from the middle.
    // Openings sit in the middle of the wall; a picture 0.04 deep has its own middle 0.05 + 0.02 =
    // 0.07 before it, so at 3.93 inside and 4.07 outside. Rows for the plan come first, as the
    // loop doesn't turn back to it.
    const std::vector<Case> cases{
        {"a door in the plan", "puerta", {1, 2, 0.1f}, {2, 0, 3.8f}, {2, 0, 4}, &far},
        {"a window from outside", "ventana", {1, 1, 0.1f}, {2, 0, 4.2f}, {2, 0.9f, 4}, &far},
        {"a picture", "cuadros", {1, 0.5f, 0.04f}, {0.3f, 0, 2}, {0.07f, 1.4f, 2}, &left},
        {"a picture on an outer wall", "cuadros", {1, 0.5f, 0.04f}, {2, 0, 4.08f}, {2, 1.4f, 3.93f}, &far},
        {"a lamp outside", "cuadros", {1, 0.5f, 0.04f}, {2, 0, 4.3f}, {2, 1.4f, 4.07f}, &far},
        {"in the room next door",
         "cuadros",
         {1, 0.5f, 0.04f},
         {6.3f, 0, 2},
         {6.07f, 1.4f, 2},
         &WallOf(neighbour, 0)},
        {"a door over the near wall", "puerta", {1, 2, 0.1f}, {3, 1.5f, 3.95f}, {3, 0, 4}, &far, ABOVE},
        {"a door in the view around", "puerta", {1, 2, 0.1f}, {2, 1.5f, 3.95f}, {2, 0, 4}, &far, INSIDE},
        {"a picture there", "cuadros", {1, 0.5f, 0.04f}, {4, 2.5f, 3.95f}, {4, 1.4f, 3.93f}, &far, INSIDE},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        if (one.view != PLAN) LookAround();
        if (one.view == INSIDE) LookAtFarWall();
        const int before = told;
        Carry(Product(one.kind, one.size), one.to);
        EXPECT_FALSE(Placed());
        user.Release();
        EXPECT_FALSE(IsCarrying());
        EXPECT_EQ(told, before + 1);
        ASSERT_TRUE(Placed());
        // Undo only switches the object off, so this reference can still be used after it and
        // again after Redo.
        WallObjectEntity& object = *Placed();
        EXPECT_LT(Vector3::Distance(object.Pose().Position(), one.expected), 0.02f);
        EXPECT_EQ(object.m_attachedWall, one.wall);
        EXPECT_EQ(Openings(*one.wall), IsOpening(one.kind) ? 1u : 0u);
        Undo();
        EXPECT_FALSE(object.Owner().IsActive());
        EXPECT_EQ(Openings(*one.wall), 0u);
        Redo();
        EXPECT_TRUE(object.Owner().IsActive());
        EXPECT_EQ(Openings(*one.wall), IsOpening(one.kind) ? 1u : 0u);
        Undo();
    }
}

TEST_F(PlaceWallObjectModeTest, ARoomInsideAnotherHasTwoSidesToHangThingsOn) {
    const WallEntity& wall = WallOf(home.Rectangle(2, 1, 2, 2), 0);
    home.application.Frames(2);
    // Pointing 0.2 to either side of the wall at x = 2 has to give 1.93 or 2.07; the tolerance of
    // 0.02 keeps the two faces apart.
    for (const float side : {-1.0f, 1.0f}) {
        Carry(Product("cuadros", {1, 0.5f, 0.04f}), {2 + side * 0.2f, 0, 2});
        user.Release();
        const auto hanging = wall.GetWallAssets().GetAllAttachedWallObjects();
        ASSERT_EQ(hanging.size(), 1u);
        EXPECT_NEAR(hanging.front()->Pose().Position().x, 2 + side * 0.07f, 0.02f);
        Undo();
    }
}

TEST_F(PlaceWallObjectModeTest, WithoutAPointerThingsGoToTheNextWallWithRoom) {
    const auto place = [&](float height) {
        EditionManager::Instance()->SetPlaceWallAssetMode(Product("puerta", {1, height, 0.1f}));
        EditionManager::Instance()->PlaceInView();
        EXPECT_FALSE(IsCarrying());
        home.application.Frames(2);
    };
    engine::Camera::Main()->Pose().SetPosition({3, 10, 2.5f});
    place(2);
    ASSERT_TRUE(Placed());
    EXPECT_TRUE(user.Sees("It is placed"));
    EXPECT_EQ(Placed()->m_attachedWall, &far);
    EXPECT_LT(Vector3::Distance(Placed()->Pose().Position(), {3, 0, 4}), 0.02f);
    EXPECT_EQ(EditionManager::Instance()->m_pickerMode->GetSelectedEntity(), Placed());
    // The same door again: the far wall keeps its single opening although a second step is made,
    // so this one went elsewhere.
    place(2);
    EXPECT_EQ(Openings(far), 1u);
    EXPECT_EQ(Steps(), 2u);
    home.application.Seconds(5);
    place(7);
    EXPECT_TRUE(user.Sees("It is too high"));
    EXPECT_EQ(Steps(), 2u);

    LookAround();
    // With x = 0.2 there is less than half the door's width of 1 left to the corner at x = 0, so
    // it can't stand straight across.
    Cameras().PlaceCamera({{0.2f, 8, -3}, engine::Quaternion::LookRotation({0, -6.5f, 6.5f})});
    place(2);
    EXPECT_EQ(Steps(), 3u) << "in a corner it makes room for itself";
}

TEST_F(PlaceWallObjectModeTest, WithoutAPointerPicturesHangSideBySide) {
    const auto picture = Product("cuadros", {1, 1, 0.1f});
    std::vector<float> places;
    for (int i = 0; i < 3; ++i) {
        // Set again for each picture, so that all three ask for the same place and only those
        // already hanging push them aside.
        engine::Camera::Main()->Pose().SetPosition({3, 10, 2.5f});
        EditionManager::Instance()->SetPlaceWallAssetMode(picture);
        EditionManager::Instance()->PlaceInView();
        home.application.Frames(2);
        EXPECT_EQ(Placed()->m_attachedWall, &far);
        places.push_back(Placed()->Pose().Position().x);
    }
    // Later pictures may go to either side of the first, so they are sorted before the gaps are
    // measured. A gap of 0.99 is their width of 1 less a little for rounding.
    std::sort(places.begin(), places.end());
    EXPECT_GT(places[1] - places[0], 0.99f);
    EXPECT_GT(places[2] - places[1], 0.99f);
}

TEST_F(PlaceWallObjectModeTest, SaysWhyAThingCantBeThere) {
    Hang("ventana", {1, 1, 0.1f}, WallOf(neighbour, 0), 2, 1);
    home.Rectangle(4, 4, 2, 3);  // behind the far wall
    struct Case {
        const char* kind;
        float height;
        Vector3 to;
        const char* hint;
    };
    // The first door would reach from 5 to 6, right to the end of the wall, which leaves no corner
    // radius. The picture would begin at 3.7, while the room behind divides the wall at 4.
    for (const Case& one : std::vector<Case>{
             {"puerta", 2, {5.5f, 0, 3.9f}, "It reaches beyond the wall"},
             {"cuadros", 0.5f, {4.2f, 0, 3.9f}, "The wall is divided there"},
             {"puerta", 2, {5.9f, 0, 2.5f}, "It runs into another one"},
             {"puerta", 7, {2, 0, 3.9f}, "It is too high"},
         }) {
        // The finger comes first, since its refused drop ends the mode; the mouse keeps the thing
        // in hand for the tap below.
        for (const bool isHandheld : {true, false}) {
            SCOPED_TRACE(one.hint);
            home.application.device.isHandheld = isHandheld;
            user.tool = isHandheld ? Tool::Touch : Tool::Mouse;
            Carry(Product(one.kind, {1, one.height, 0.1f}), one.to);
            // Beside the finger.
            if (isHandheld) user.MoveTo(OnScreen(one.to) + Vector2{35, -35});
            user.Release();
            EXPECT_TRUE(user.Sees(one.hint));
            EXPECT_EQ(Steps(), 0u);
            EXPECT_EQ(IsCarrying(), !isHandheld) << "a mouse goes on";
            // Outlasts the 3 seconds of a refusal, so the next round can't see the old hint.
            home.application.Seconds(4);
        }
        // What the mouse still holds now goes to a free place; only the door 7 high is refused
        // again and stays in hand.
        user.TapAt(OnScreen({2, 0, 3.9f}));
        EXPECT_EQ(IsCarrying(), one.height == 7);
        EditionManager::Instance()->SetIdleState();
        if (Steps() > 0) Undo();
    }
}

TEST_F(PlaceWallObjectModeTest, EndsWithoutAThingWhenTheUserChangesTheirMind) {
    // The release after the cancel must not drop anything, as the hand is already empty. The ghost
    // is only hidden, which Find takes as absent.
    const auto end = [&](const std::function<void()>& how) {
        Carry(Product("puerta", {1, 2, 0.1f}), {2, 0, 3.9f});
        EXPECT_TRUE(IsCarrying());
        how();
        EXPECT_FALSE(IsCarrying());
        user.Release();
        EXPECT_EQ(Steps(), 0u);
        EXPECT_FALSE(engine::Scene::Find<PlacementGhost>());
    };
    end([&] { user.PressKey("Escape"); });
    end([&] { UIEvents::Trigger_CancelDropObject(); });
    EXPECT_EQ(told, 2);
}

TEST_F(PlaceWallObjectModeTest, HangsBoxesOfTheUsersOwnSize) {
    auto box = std::make_shared<ObjectVexa>();
    box->type = "cubo pared";
    box->info.dimensions = {1, 0.45f, 0.4f};
    EditionManager::Instance()->SetPlaceWallAssetMode(box);
    user.Hold({200, 200}, 0.1);
    user.MoveTo(OnScreen({2, 0, 3.8f}));
    user.Release();
    ASSERT_TRUE(Placed());
    const engine::Bounds bounds = Placed()->GetRendererBounds();
    // The box is 1 wide around x = 2, goes from 1.25 up to 1.25 + 0.45 = 1.7, and reaches 0.4 into
    // the room from the face at 3.95, to 3.55.
    EXPECT_LT(Vector3::Distance(bounds.min, {1.5f, 1.25f, 3.55f}), 0.02f);
    EXPECT_LT(Vector3::Distance(bounds.max, {2.5f, 1.7f, 3.95f}), 0.02f);

    // This type makes the wall low, so the box hangs lower: its top at 0.95 puts the bottom at 0.5
    // instead of 1.25.
    WallTypeController::SetWallType(WallType::Exterior, left);
    EditionManager::Instance()->SetPlaceWallAssetMode(box);
    user.Hold({200, 200}, 0.1);
    user.MoveTo(OnScreen({0.2f, 0, 2}));
    user.Release();
    EXPECT_EQ(Placed()->m_attachedWall, &left);
    EXPECT_NEAR(Placed()->GetRendererBounds().max.y, 0.95f, 0.02f) << "not in the air above a low wall";
}

}  // namespace
}  // namespace app::test
