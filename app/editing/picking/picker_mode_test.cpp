// What a tap selects, in the plan and in the view around.
#include "app/editing/picking/picker_mode.h"

#include "app/commands/job_manager.h"
#include "app/commands/walls/wall_divide_job_command.h"
#include "app/core/texts/location_controller.h"
#include "app/editing/dragging/object_transform_controller.h"
#include "app/editing/edition_manager.h"
#include "app/home/plan/plan_sign.h"
#include "app/home/scene_events.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/test_products.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/free_view.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/scenery.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/line_renderer.h"
#include "engine/graphics/outline.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/ui/build.h"
#include "headless/robot.h"

namespace app::test {
namespace {

using engine::Vector2;
using engine::Vector3;

// A room from (0, 0) to (4, 3) seen from above, with a robot that taps at points given in the
// world. The tests start in the plan, and LookAround changes to the other view.
class PickerModeTest : public ProductsTest {
protected:
    PickerModeTest() {
        home.application.Frames();
        // This is half the height seen: 9 units on 900 pixels make 100 pixels a unit. With the
        // camera at x 2 in the middle of the screen, at 720, a point at x 1 is at 620. Expected
        // positions further down rest on these numbers.
        camera.Get<engine::Camera>()->SetOrthographicSize(4.5f);
        camera.Pose().SetPosition({2, 12.5f, 1.5f});
    }

    // One number serves as height, length and width. It returns only once the object is shown, so
    // that a tap right after it has something to hit.
    Object3dEntity& Put(const char* id, Vector3 position, float millimetres) {
        const auto product = AddProduct(id, {"objeto"});
        product->info.dimensions = {.height = millimetres, .length = millimetres, .width = millimetres};
        Object3dEntity& object = Place(product, position);
        EXPECT_TRUE(home.application.Until([&] { return IsShown(object); }));
        return object;
    }
    void LookAround(Vector3 from, Vector3 to) {
        camera.SetMode(camera.orbitController.get(), false, false);
        camera.PlaceCamera({from, engine::Quaternion::LookRotation(to - from)});
        // The camera has jumped, so which walls are see-through is worked out anew before a tap
        // depends on it.
        camera.orbitController->CheckMaterialTransparency();
        home.application.Frames();
    }

    // Uses the camera as it is now, so a position has to be taken after the view has changed, not
    // before. The depth is dropped.
    Vector2 OnScreen(Vector3 point) const {
        const Vector3 place = camera.Get<engine::Camera>()->WorldToScreen(point);
        return {place.x, place.y};
    }
    std::string Tap(Vector3 point) {
        user.TapAt(OnScreen(point));
        return Selected();
    }
    // Tells the kind of a part of the building and the id of an object. The last cast is to a
    // reference: an entity of any other kind throws and fails the test instead of passing for
    // nothing.
    std::string Selected() const {
        const Entity* entity = picker.GetSelectedEntity();
        if (!entity) return "";
        if (dynamic_cast<const VertexEntity*>(entity)) return "corner";
        if (dynamic_cast<const WallEntity*>(entity)) return "wall";
        if (dynamic_cast<const Location*>(entity)) return "room";
        return dynamic_cast<const ObjectEntity&>(*entity).m_objectJson->_id;
    }
    // Disabled outlines are found as well and have to be taken off: three found with two disabled
    // count as one.
    static int Outlines() {
        return static_cast<int>(engine::Scene::FindAll<engine::Outline>().size()) - Hidden();
    }
    static int Hidden() {
        int hidden = 0;
        for (const auto* one : engine::Scene::FindAll<engine::Outline>()) hidden += !one->IsEnabled();
        return hidden;
    }

    SceneCameraManager& camera = MakeScenery();
    headless::Robot user{home.application};
    PickerMode& picker = *EditionManager::Instance()->m_pickerMode;
    Location& room = home.Rectangle(0, 0, 4, 3);
};

TEST_F(PickerModeTest, ATapInThePlanSelectsWhatIsSeenThere) {
    Put("table", {2, 0, 1.5f}, 900);
    Put("vase", {2.4f, 0, 1.5f}, 150);
    auto& window = Hang(AddProduct("window", {"ventana"}), WallOf(room, 0), {0, 1, 1.5f});
    home.application.Until([&] { return IsShown(window); });
    // The taps follow each other without letting go, so each also has to replace the selection
    // before it. The last one lies outside the room and must clear it.
    const std::pair<Vector3, std::string> cases[] = {
        {{1, 0, 2.5f}, "room"},      {{2, 3.2f, 0}, "wall"},     {{4, 3.2f, 1.5f}, "wall"},
        {{4, 0, 3}, "corner"},       {{1.6f, 2, 1.5f}, "table"}, {{2.4f, 2, 1.5f}, "vase"},
        {{0, 3.2f, 1.5f}, "window"}, {{-2, 0, 1}, ""},
    };
    for (const auto& [point, expected] : cases) EXPECT_EQ(Tap(point), expected) << point.x << ' ' << point.z;
}

TEST_F(PickerModeTest, AFingerFindsWallsAndWindowsHoweverSmallThePlanIs) {
    home.application.device.isHandheld = true;
    auto& window = Hang(AddProduct("window", {"ventana"}), WallOf(room, 0), {0, 1, 1.5f});
    home.application.Until([&] { return IsShown(window); });
    for (const float size : {4.5f, 15.0f}) {
        camera.Get<engine::Camera>()->SetOrthographicSize(size);
        // Ten pixels as a length in the plan: 0.1 at size 4.5, but 0.33 at size 15. The distance
        // on the screen stays the same while the walls get smaller.
        const float finger = 10 * 2 * size / 900;  // so many interface units
        for (const float beside : {-finger, finger}) {
            EXPECT_EQ(Tap({2, 0, beside}), "wall") << size;
            EXPECT_EQ(Tap({2, 0, 1.5f}), "room") << size;
            EXPECT_EQ(Tap({beside, 0, 1.5f}), "window") << size;
        }
        // Even at size 15 this point is 90 pixels from the wall, so the wider reach of a finger
        // must not find it.
        EXPECT_EQ(Tap({2, 0, -3}), "") << size;
    }
}

TEST_F(PickerModeTest, AFingerBesideACornerDragsItAndNotItsWall) {
    home.application.device.isHandheld = true;
    // The corner is at x 4. A press 0.18 beside it, 18 pixels, takes that corner alone; at 0.5, or
    // 50 pixels, the wall is dragged and both its ends move.
    for (const auto& [pressed, moved] : {std::pair{Vector3{3.82f, 0, 0}, 1}, {{3.5f, 0, 0}, 2}}) {
        const std::vector<Vector3> before = room.GetLocationGraph().GetVerticesPositionInSequence();
        ASSERT_EQ(Tap({2, 3.2f, 0}), "wall");
        user.Drag(OnScreen(pressed), OnScreen(pressed - Vector3{0, 0, 1}));
        home.application.Frames(2);
        const std::vector<Vector3> after = room.GetLocationGraph().GetVerticesPositionInSequence();
        int corners = 0;
        // Compares place by place, so it relies on the corners keeping their order and number
        // through the drag.
        for (size_t i = 0; i < before.size(); ++i) corners += before[i] != after[i];
        EXPECT_EQ(corners, moved) << pressed.x;
        // Puts the room back, so that the second press starts from the same walls as the first.
        JobManager::Instance()->UndoJob();
        home.application.Frames(2);
    }
}

TEST_F(PickerModeTest, HowToDragIsToldUntilAPanelOpens) {
    LocationController texts([](auto) {});
    // A selected wall shows the first text and a selected room the second; the loop checks both.
    texts.ProcessCurrentLocations("id,english\nHINT_01,Drag the wall\nHINT_02,Drag the room\n");
    for (const auto& [place, hint] :
         {std::pair{Vector3{2, 3.2f, 0}, "Drag the wall"}, {Vector3{1, 0, 2.5f}, "Drag the room"}}) {
        Tap(place);
        home.application.Seconds(0.5);
        EXPECT_TRUE(user.Sees(hint));
        // Stands in for a panel that opens on the side. Any type but NONE ends the hint, whether
        // or not it has to do with the selection.
        UIEvents::Trigger_PanelShown(PanelContainer::SIDE, PanelType::ENVIRONMENT);
        user.Frames();
        EXPECT_FALSE(user.Sees(hint));
    }
}

TEST_F(PickerModeTest, ATapInTheViewAroundSelectsWhatIsSeenThere) {
    Put("chair", {2, 0, 1.5f}, 500);
    LookAround({2, 6, -6}, {2, 1, 1.5f});
    // The near wall fades, and everything behind it can be reached.
    ASSERT_TRUE(WallOf(room, 3).GetWallVisibility().m_isWallTransparent);
    EXPECT_EQ(Tap({2, 1, 1.25f}), "chair");
    EXPECT_EQ(Tap({0.8f, 1, 2.95f}), "wall");
    EXPECT_EQ(Tap({3.2f, 0, 1}), "room");
    // The same point gives the corner in the plan.
    EXPECT_EQ(Tap({4, 0, 3}), "wall") << "corners are for the plan";
    EXPECT_EQ(Tap({-4, 0, 0}), "");
}

TEST_F(PickerModeTest, ATapOnTheKnobThatTurnsThingsChangesNothing) {
    Put("chair", {2, 0, 1.5f}, 500);
    for (const bool inPlan : {true, false}) {
        if (!inPlan) LookAround({2, 6, -6}, {2, 1, 1.5f});
        EXPECT_EQ(Tap({2, 1, 1.25f}), "chair");
        // The place is read after the first tap, with the chair selected. PickUnder returns early
        // for the knob; otherwise the tap would select whatever lies behind it.
        EXPECT_EQ(Tap(ObjectTransformController::Instance()->Handle()->pose.Position()), "chair");
    }
}

TEST_F(PickerModeTest, TheDeleteKeyRemovesASelectedObjectInEitherView) {
    Object3dEntity& chair = Put("chair", {2, 0, 1.5f}, 500);
    StopMetrics();
    for (const bool inPlan : {true, false}) {
        if (!inPlan) LookAround({2, 6, -6}, {2, 1, 1.5f});
        EXPECT_EQ(Tap({2, 1, 1.25f}), "chair");
        user.PressKey("Delete");
        // Deleting makes the chair inactive and doesn't destroy it. So the reference stays good,
        // and undo can bring the same chair back for the second round.
        EXPECT_FALSE(chair.IsActive());
        EXPECT_EQ(Selected(), "");
        home.application.Frames(2);
        JobManager::Instance()->UndoJob();
        home.application.Frames(2);
        EXPECT_TRUE(chair.IsActive());
    }
}

TEST_F(PickerModeTest, ATappedObjectsPageLeavesItsRoomInSightAndNothingMovesFartherThanThat) {
    engine::build::Piece panel = engine::build::Element(engine::Canvas::Make("Panels"), "Panel");
    panel.Dock(engine::Align::Right, 600).Hidden();
    panel.Add<CoversView>().from = ScreenEdge::Right;
    const auto show = [&](PanelType type) {
        static_cast<engine::SceneObject&>(panel).SetActive(type != PanelType::NONE);
        UIEvents::Trigger_PanelShown(PanelContainer::SIDE, type);
    };
    // The test plays the interface here: a request to open a panel is answered by showing it and
    // reporting it as shown, which is what the camera and the picker wait for.
    UIEvents::OnOpenPanel.Add(&camera, [&](auto, PanelType type, auto&) { show(type); });
    // The panel leaves 840 of 1440 pixels. Both chairs move by 100, from 620 to 520 and from 870
    // to 770, which brings the wall at x 4 from 920 to 820. So the shift depends on the room and
    // not on where the chair stands.
    for (const auto& [x, shown] : {std::pair{1.0f, 520.0f}, {3.5f, 770.0f}}) {
        Put("chair", {x, 0, 1.5f}, 500);
        EXPECT_EQ(Tap({x, 0, 1.5f}), "chair");
        home.application.Seconds(0.6);
        EXPECT_NEAR(OnScreen({x, 0, 1.5f}).x, shown, 1);
        EXPECT_FLOAT_EQ(camera.Get<engine::Camera>()->OrthographicSize(), 4.5f);
        picker.DeselectAllAndCloseMenus();
        // Letting go only asks for the panel to close, so its going is reported by hand, and the
        // camera gets time to slide back.
        show(PanelType::NONE);
        home.application.Seconds(0.6);
        EXPECT_NEAR(OnScreen({x, 0, 1.5f}).x, 720 + (x - 2) * 100, 1) << "it is back where it was";
    }
}

TEST_F(PickerModeTest, ADividedWallIsWholeAgainAfterATapBesideTheHome) {
    const auto& history = *JobManager::Instance();
    // The division adds a corner in line with the others, five instead of four, and nothing is
    // dragged afterwards.
    JobManager::Instance()->AddJob(std::make_shared<WallDivideJobCommand>(WallOf(room, 0)));
    home.application.Frames(3);
    // Something has to be selected, or the tap beside the home wouldn't straighten the walls.
    EXPECT_EQ(Tap({2, 3.2f, 0}), "wall");
    EXPECT_EQ(room.GetLocationBehaviour()->GetVerticesCount(), 5);
    EXPECT_EQ(Tap({-2, 0, 1}), "");
    EXPECT_EQ(room.GetLocationBehaviour()->GetVerticesCount(), 4);
    EXPECT_TRUE(history.GetUndoActions().empty()) << "the division has come to nothing";
}

TEST_F(PickerModeTest, NobodySelectsThroughAWall) {
    home.Rectangle(4, 0, 4, 3);
    Put("lamp", {4.6f, 0, 1.5f}, 200);  // half a metre wide, it touches the wall from the other side
    // The camera stands in the first room and looks at the wall both rooms share, with the lamp
    // behind it.
    LookAround({1, 2, 1.5f}, {4, 1, 1.5f});
    EXPECT_EQ(Tap({3.95f, 1, 1.5f}), "wall");
}

TEST_F(PickerModeTest, OnlyAStillFingerAloneSelects) {
    using Kind = engine::PointerEvent::Kind;
    // Sends events straight to the engine, so that the test can choose the finger and also cancel
    // it. A frame after each lets it be handled by itself.
    const auto touch = [&](Kind kind, int finger, Vector2 position) {
        home.application.engine.Receive(
            engine::PointerEvent{kind, engine::PointerEvent::Tool::Touch, finger, 0, position});
        home.application.Frames();
    };
    const Vector2 floor = OnScreen({1, 0, 1});
    // Four pixels of movement still make a tap, and anything more doesn't.
    for (const auto& [way, expected] : {std::pair{4.0f, "room"}, {4.01f, ""}}) {
        // A tap far outside the room clears the selection first; otherwise the room of the first
        // round would still be selected in the second.
        touch(Kind::Down, 1, {100, 100});
        touch(Kind::Up, 1, {100, 100});
        touch(Kind::Down, 1, floor);
        touch(Kind::Up, 1, {floor.x + way, floor.y});
        EXPECT_EQ(Selected(), expected) << way;
    }
    // The second finger goes up first, so neither its end nor that of the first may count as a
    // tap.
    touch(Kind::Down, 1, floor);
    touch(Kind::Down, 2, {floor.x + 50, floor.y});
    touch(Kind::Up, 2, {floor.x + 50, floor.y});
    touch(Kind::Up, 1, floor);
    EXPECT_EQ(Selected(), "") << "two fingers zoom";
    touch(Kind::Down, 1, floor);
    touch(Kind::Cancel, 1, floor);
    EXPECT_EQ(Selected(), "") << "the system has taken the finger away";
}

TEST_F(PickerModeTest, TheInterfaceKeepsItsTaps) {
    Tap({1, 0, 1});
    auto& canvas = engine::Canvas::Make("Bars");
    // Covers the whole screen. The second tap would select a wall and the third let go of
    // everything if they reached the scene, so the room has to stay selected.
    engine::build::Element(canvas, "Panel").Stretch().Box(engine::Color::White());
    home.application.Frames();
    EXPECT_EQ(Tap({2, 3.2f, 0}), "room");
    EXPECT_EQ(Tap({-2, 0, 1}), "room");
}

TEST_F(PickerModeTest, ATapOnALengthKeepsTheSelection) {
    Tap({2, 3.2f, 0});
    home.application.Frames(2);
    const auto labels = engine::Scene::FindAll<MeasureLabel>();
    // Without this the loop could pass without having tapped a single label.
    ASSERT_FALSE(labels.empty());
    for (const MeasureLabel* label : labels) {
        user.TapAt(OnScreen(label->Pose().Position()));
        EXPECT_EQ(Selected(), "wall") << label->Text();
    }
}

TEST_F(PickerModeTest, ASecondTapChangesNothingAndATapBesideOrEscapeLetsGo) {
    int opened = 0, closed = 0;
    const engine::Object listener;
    UIEvents::OnOpenPanel.Add(&listener,
                              [&](auto, PanelType type, auto&) { opened += type == PanelType::INSPECTOR; });
    UIEvents::OnKillPanel.Add(&listener,
                              [&](PanelType type, bool) { closed += type == PanelType::INSPECTOR; });
    Put("table", {2, 0, 1.5f}, 900);
    for (const bool byKey : {false, true}) {
        opened = closed = 0;
        Tap({2, 2, 1.5f});
        // Another point of the same table: Pick returns early, so neither the inspector nor the
        // outline comes twice.
        Tap({2.3f, 2, 1.5f});
        EXPECT_EQ(opened, 1);
        EXPECT_EQ(Outlines(), 1);
        // No panel has been reported as shown here, so Escape goes straight on to the selection
        // instead of closing a panel first.
        byKey ? user.PressKey("Escape") : user.TapAt(OnScreen({-2, 0, 1}));
        EXPECT_EQ(Selected(), "");
        EXPECT_EQ(Outlines(), 0);
        EXPECT_EQ(closed, 1);
    }
}

TEST_F(PickerModeTest, AnotherTapBringsBackThePageThatWasReplacedOrClosed) {
    int opened = 0;
    const engine::Object listener;
    UIEvents::OnOpenPanel.Add(&listener,
                              [&](auto, PanelType type, auto&) { opened += type == PanelType::INSPECTOR; });
    Put("table", {2, 0, 1.5f}, 900);
    Tap({2, 2, 1.5f});
    for (const PanelType instead : {PanelType::ENVIRONMENT, PanelType::NONE}) {
        opened = 0;
        // Both types mark the page as closed, the first because another replaced it. The tap on
        // the selected table then opens the inspector again instead of returning early.
        UIEvents::Trigger_PanelShown(PanelContainer::SIDE, instead);
        Tap({2, 2, 1.5f});
        EXPECT_EQ(opened, 1);
        EXPECT_EQ(Selected(), "table");
    }
}

TEST_F(PickerModeTest, AnInspectorDoesNotOutliveTheSelection) {
    int closed = 0;
    const engine::Object listener;
    UIEvents::OnKillPanel.Add(&listener,
                              [&](PanelType type, bool) { closed += type == PanelType::INSPECTOR; });
    Put("table", {2, 0, 1.5f}, 900);
    EXPECT_EQ(Tap({2, 2, 1.5f}), "table");
    // A room opens no panel in the plan that would take the inspector's place, so Pick has to
    // close it, and only once.
    EXPECT_EQ(Tap({0.7f, 0, 0.7f}), "room");
    EXPECT_EQ(closed, 1);
}

TEST_F(PickerModeTest, ASelectedWallShowsItsEndsAndTheLengthsAroundIt) {
    // Writes the state as eight signs: four corners, with o for a visible circle, then four walls,
    // with a dash for a visible length.
    const auto shown = [&] {
        std::string marks;
        for (const auto& corner : room.GetLocationBehaviour()->GetVerticesInSequence())
            marks += corner->circleSprite->IsEnabled() ? 'o' : '.';
        for (const auto& wall : room.GetLocationBehaviour()->GetWallList())
            marks += wall->m_wallLenght->IsActive() ? '-' : '.';
        return marks;
    };
    Tap({0, 3.2f, 1.5f});
    // Wall 0 lies between the first two corners. Its own length shows and those of its neighbours
    // 1 and 3, but not that of wall 2 opposite.
    EXPECT_EQ(shown(), "oo..--.-");
    const engine::Color usual = WallOf(room, 1).m_lineRenderer->GetColor();
    EXPECT_NE(WallOf(room, 0).m_lineRenderer->GetColor(), usual);
    EXPECT_EQ(Tap({0, 0, 3}), "corner");
    // Only the tapped corner keeps its circle, with the lengths of walls 0 and 1 that meet in it.
    EXPECT_EQ(shown(), ".o..--..");
    EXPECT_EQ(WallOf(room, 0).m_lineRenderer->GetColor(), usual);
    // Leaving the plan lets go of parts of the building, and their marks go with them.
    camera.SetMode(camera.orbitController.get(), false, false);
    EXPECT_EQ(shown(), "........");
    EXPECT_EQ(Selected(), "");
}

TEST_F(PickerModeTest, ASelectedWallIsBentByTheCirclesAtItsEnds) {
    const VertexEntity& corner = *WallOf(room, 0).m_endVertex;
    Tap({0, 3.2f, 1.5f});
    user.Drag(OnScreen({0, 0, 3}), OnScreen({-0.5f, 0, 3.6f}));
    home.application.Frames(2);
    // The tolerance is 5 pixels at this scale. The other end must stay at x 0, which tells bending
    // the wall from moving it as a whole.
    EXPECT_NEAR(corner.GetPosition().x, -0.5f, 0.05f);
    EXPECT_NEAR(corner.GetPosition().z, 3.6f, 0.05f);
    EXPECT_EQ(WallOf(room, 0).m_startVertex->GetPosition().x, 0);
    EXPECT_EQ(Selected(), "wall");
}

TEST_F(PickerModeTest, WhatIsGoneIsNoLongerSelected) {
    Object3dEntity& table = Put("table", {2, 0, 1.5f}, 900);
    Object3dEntity& other = Put("chair", {0.5f, 0, 0.5f}, 900);
    EXPECT_EQ(Tap({2, 2, 1.5f}), "table");
    other.HideMe();
    EXPECT_EQ(Selected(), "table");
    // No frame runs before the check, so the selection has to go with the event of the deletion
    // and not with the test in Update.
    table.HideMe();
    EXPECT_EQ(Selected(), "");
    Tap({1, 0, 2.5f});
    WorldManager::Instance()->CleanInventory();
    EXPECT_EQ(Selected(), "");
    EXPECT_EQ(Outlines(), 0);
}

}  // namespace
}  // namespace app::test
