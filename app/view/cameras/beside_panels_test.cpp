#include <gtest/gtest.h>

#include "app/core/broker_event_manager.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/rooms/test_rooms.h"
#include "app/home/scene_events.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/world_manager.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/events/editing_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/free_view.h"
#include "app/ui/pages/complete_panel_manager.h"
#include "app/view/cameras/fps_camera_controller.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/pan_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/floor_plan_canvas.h"
#include "app/view/scenery.h"
#include "engine/graphics/camera.h"
#include "engine/ui/build.h"
#include "headless/robot.h"

namespace app::test {
namespace {

using engine::Vector2;
using engine::Vector3;

class BesidePanelsTest : public testing::Test {
protected:
    BesidePanelsTest() {
        panel.Dock(engine::Align::Right, 600).Hidden();
        panel.Add<CoversView>().from = ScreenEdge::Right;
        Home::Rectangle(-5, -3, 10, 6);
        home.application.Frames();
    }

    void Open(bool isOpen) {
        static_cast<engine::SceneObject&>(panel).SetActive(isOpen);
        UIEvents::Trigger_PanelShown(PanelContainer::SIDE, isOpen ? PanelType::ASSETS : PanelType::NONE);
    }
    Vector2 OnScreen(Vector3 place) const {
        const Vector3 seen = lens.WorldToScreen(place);
        return {seen.x, seen.y};
    }
    bool SeesWholeHomeIn(const engine::Rect& free) const {
        return free.Contains(OnScreen({-5, 0, -3})) && free.Contains(OnScreen({5, 0, 3})) &&
               free.Contains(OnScreen({-5, 0, 3})) && free.Contains(OnScreen({5, 0, -3}));
    }

    engine::Rect HomeOnScreen() const {
        Vector2 low{engine::INFINITE, engine::INFINITE}, high = low * -1;
        for (const VertexEntity& corner : WorldManager::Instance()->hierarchyIterator->GetVertices()) {
            for (const float height : {0.0f, BuildMeasures::buildHeight}) {
                const Vector2 seen = OnScreen({corner.GetPosition().x, height, corner.GetPosition().z});
                low = {std::min(low.x, seen.x), std::min(low.y, seen.y)};
                high = {std::max(high.x, seen.x), std::max(high.y, seen.y)};
            }
        }
        return {low.x, low.y, high.x - low.x, high.y - low.y};
    }
    // How much of its width or height the home takes.
    float ShareOf(const engine::Rect& free) const {
        const engine::Rect seen = HomeOnScreen();
        return std::max(seen.width / free.width, seen.height / free.height);
    }

    Home home;
    SceneCameraManager& camera = MakeScenery();
    const engine::Camera& lens = *camera.Get<engine::Camera>();
    engine::Object listener;
    engine::build::Piece panel = engine::build::Element(engine::Canvas::Make("Panels"), "Panel");
};

TEST_F(BesidePanelsTest, ShowsTheHomeBesideAPanelAndAsBeforeWithoutIt) {
    for (CameraBaseState* view : {static_cast<CameraBaseState*>(camera.panController.get()),
                                  static_cast<CameraBaseState*>(camera.orbitController.get())}) {
        camera.SetMode(view, false, false);
        camera.ResetCamera();
        home.application.Seconds(1);
        const Vector3 before = camera.Pose().Position();
        const float size = lens.OrthographicSize();
        ASSERT_TRUE(SeesWholeHomeIn(FreeView::OnScreen()));
        Open(true);
        home.application.Seconds(0.6);
        EXPECT_NEAR(HomeOnScreen().Center().x, FreeView::OnScreen().Center().x, 8);
        EXPECT_TRUE(SeesWholeHomeIn(FreeView::OnScreen()));
        Open(false);
        home.application.Seconds(0.6);
        EXPECT_LT(Vector3::Distance(camera.Pose().Position(), before), 0.01f);
        EXPECT_NEAR(lens.OrthographicSize(), size, 0.001f);
    }
}

TEST_F(BesidePanelsTest, LeavesRoomAroundThePlanHoweverLargeItIs) {
    Home::Rectangle(10, 0, 100, 150);
    camera.SetMode(camera.panController.get(), false, false);
    camera.ResetCamera();
    home.application.Seconds(1);
    EXPECT_LT(ShareOf(FreeView::OnScreen()), 0.97f);
}

TEST_F(BesidePanelsTest, ShowsAllOfAFloorPlanToBuildOver) {
    FloorPlanCanvas& plan = *FloorPlanCanvas::Instance();
    plan.Import(engine::Texture::FromColor(engine::Color::White()));
    plan.Scale(2);
    camera.ResetCamera();
    home.application.Seconds(1);
    Open(true);
    home.application.Seconds(0.6);
    for (const Vector3 corner : {plan.GetBounds().min, plan.GetBounds().max})
        EXPECT_TRUE(FreeView::OnScreen().Contains(OnScreen(corner)));
}

TEST_F(BesidePanelsTest, KeepsInSightWhatIsSelectedWhenAButtonOpensItsPanel) {
    SceneEvents::Trigger_EntitySelected(*Home::Scene().GetLocations().ToList().front());
    headless::Robot(home.application).MoveTo({1400, 30});
    static_cast<engine::SceneObject&>(panel).SetActive(true);
    UIEvents::Trigger_PanelShown(PanelContainer::SIDE, PanelType::MATERIAL_FLOOR);
    home.application.Seconds(0.6);
    EXPECT_TRUE(FreeView::OnScreen().Contains(OnScreen({0, 0, 0})));
}

TEST_F(BesidePanelsTest, MovesOnlyAsFarAsWhatIsSelectedNeeds) {
    Location& room = Home::Rectangle(5, -3, 3, 3);
    const auto show = [&](PanelType type) {
        static_cast<engine::SceneObject&>(panel).SetActive(type != PanelType::NONE);
        UIEvents::Trigger_PanelShown(PanelContainer::SIDE, type);
        home.application.Seconds(0.6);
    };
    for (CameraBaseState* view : {static_cast<CameraBaseState*>(camera.panController.get()),
                                  static_cast<CameraBaseState*>(camera.orbitController.get())}) {
        camera.SetMode(view, false, false);
        camera.ResetCamera();
        home.application.Seconds(1);
        const Vector3 before = camera.Pose().Position();
        SceneEvents::Trigger_EntitySelected(room);
        show(PanelType::MATERIAL_FLOOR);
        const Vector3 aside = camera.Pose().Position();
        EXPECT_NEAR(aside.y, before.y, 0.01f) << "in the same scale";
        const auto right = [&] { return std::max(OnScreen({8, 0, -3}).x, OnScreen({8, 0, 0}).x); };
        EXPECT_NEAR(right(), FreeView::OnScreen().Right() - 20, 3);
        for (int i = 0; i < 4; ++i) {
            show(PanelType::ASSETS);
            show(PanelType::INSPECTOR);
        }
        EXPECT_LT(Vector3::Distance(camera.Pose().Position(), aside), 0.01f) << "it doesn't drift away";
        show(PanelType::NONE);
        EXPECT_LT(Vector3::Distance(camera.Pose().Position(), before), 0.01f);
        SceneEvents::Trigger_SelectionCleared();
        show(PanelType::ASSETS);
        EXPECT_TRUE(SeesWholeHomeIn(FreeView::OnScreen())) << "with nothing selected, all of it counts";
        show(PanelType::NONE);
    }
}

TEST_F(BesidePanelsTest, KeepsTheScaleOfANearerView) {
    camera.panController->ZoomAbout({700, 500}, 2);
    home.application.Frames(2);
    for (const bool isOpen : {true, false}) {
        Open(isOpen);
        home.application.Seconds(0.6);
        EXPECT_FLOAT_EQ(lens.OrthographicSize(), 2);
    }
}

TEST_F(BesidePanelsTest, FitsTheHomeIntoAWindowOfAnotherShape) {
    for (CameraBaseState* view : {static_cast<CameraBaseState*>(camera.panController.get()),
                                  static_cast<CameraBaseState*>(camera.orbitController.get())}) {
        camera.SetMode(view, false, false);
        camera.ResetCamera();
        for (const Vector2 size : {Vector2{390, 844}, {844, 390}, {1440, 900}}) {
            home.application.display.shape.size = size;
            home.application.Frames(2);
            EXPECT_TRUE(SeesWholeHomeIn(FreeView::OnScreen())) << size.x;
            EXPECT_GT(ShareOf(FreeView::OnScreen()), 0.5f) << size.x;
        }
    }
}

TEST_F(BesidePanelsTest, LeavesCornersLargeEnoughForFingersOnPhones) {
    for (const Vector2 size : {Vector2{390, 844}, {360, 640}, {844, 390}, {640, 360}}) {
        home.application.display.shape.size = size;
        home.application.Frames(2);
        const VertexEntity& corner = *WorldManager::Instance()->hierarchyIterator->GetVertices().begin();
        const engine::Bounds reach = corner.Owner().GetBelow<engine::Collider>()->WorldBounds();
        EXPECT_GT(OnScreen(reach.max).x - OnScreen(reach.min).x, 20) << size.x;
    }
}

TEST_F(BesidePanelsTest, KeepsInSightWhatIsSelectedWhenTheDeviceIsTurned) {
    Location& room = Home::Rectangle(5, -3, 2, 2);
    camera.panController->ZoomAbout({1000, 500}, 3);
    SceneEvents::Trigger_EntitySelected(room);
    for (const Vector2 size : {Vector2{900, 1440}, {1440, 900}}) {
        home.application.display.shape.size = size;
        panel.Dock(engine::Align::Right, size.x / 2);
        Open(true);
        home.application.Seconds(0.6);
        ASSERT_TRUE(FreeView::OnScreen().Contains(OnScreen({6, 0, -2})));
        home.application.display.shape.size = {size.y, size.x};
        panel.Dock(engine::Align::Right, size.y / 2);
        home.application.Seconds(0.6);
        EXPECT_TRUE(FreeView::OnScreen().Contains(OnScreen({6, 0, -2}))) << size.x;
    }
}

TEST_F(BesidePanelsTest, ShowsAllOfALargeHomeBesideThePanelOfAnUprightTablet) {
    Home::Rectangle(5, -3, 14, 6);
    Home::Rectangle(-5, 3, 24, 14);
    home.application.display.shape.size = {768, 1024};
    panel.Dock(engine::Align::Right, 416);
    const auto isSeen = [&] {
        const engine::Rect free = FreeView::OnScreen(), seen = HomeOnScreen();
        return free.Contains({seen.x, seen.y}) && free.Contains({seen.Right(), seen.Top()});
    };
    for (CameraBaseState* view : {static_cast<CameraBaseState*>(camera.panController.get()),
                                  static_cast<CameraBaseState*>(camera.orbitController.get())}) {
        BrokerEventManager::editorModeOnEvent.Raise();
        camera.SetMode(view, false, false);
        home.application.Frames(2);
        ASSERT_TRUE(isSeen());
        Open(true);
        home.application.Seconds(0.6);
        EXPECT_TRUE(isSeen()) << "when it has opened";
        camera.ResetCamera();
        EXPECT_TRUE(isSeen()) << "when the home is centred";
        camera.SetZoom(4);
        EXPECT_FALSE(isSeen());
        for (int i = 0; i < 100; ++i) camera.SetZoom(-0.3f);
        EXPECT_TRUE(isSeen()) << "from farther and farther away";
        Open(false);
        home.application.Seconds(0.6);
    }
}

TEST_F(BesidePanelsTest, ShowsTheWallsOfASmallRoomAboveThePanelOfAPhone) {
    Home::Scene().GetLocations().ToList().front()->DestroyMe();
    Home::Rectangle(-2, -1.5f, 4, 3);
    home.application.display.shape.size = {390, 844};
    panel.Dock(engine::Align::Bottom, 440).Get<CoversView>().from = ScreenEdge::Bottom;
    BrokerEventManager::editorModeOnEvent.Raise();
    camera.SetMode(camera.orbitController.get(), false, false);
    home.application.Frames(2);
    const Vector3 before = camera.Pose().Position();
    Open(true);
    home.application.Seconds(0.6);
    const engine::Rect free = FreeView::OnScreen(), seen = HomeOnScreen();
    EXPECT_TRUE(free.Contains({seen.x, seen.y}) && free.Contains({seen.Right(), seen.Top()}));
    EXPECT_GT(ShareOf(free), 0.8f) << "no smaller than it has to be";
    Open(false);
    home.application.Seconds(0.6);
    EXPECT_LT(Vector3::Distance(camera.Pose().Position(), before), 0.01f);
}

TEST_F(BesidePanelsTest, FadesWallsThatHideTheRoomsOnlyAboveThePanelOfAPhone) {
    home.application.display.shape.size = {390, 844};
    panel.Dock(engine::Align::Bottom, 440).Get<CoversView>().from = ScreenEdge::Bottom;
    BrokerEventManager::editorModeOnEvent.Raise();
    camera.SetMode(camera.orbitController.get(), false, false);
    home.application.Frames(2);
    for (const float pitch : {50.0f, 85.0f}) {
        if (pitch == 85) camera.ResetCamera();
        camera.Pose().RotateAround(camera.orbitController->Pivot(), camera.Pose().Right(),
                                   pitch - camera.Pose().EulerAngles().x);
        camera.orbitController->CheckMaterialTransparency();
        for (const bool isOpen : {false, true, false}) {
            Open(isOpen);
            home.application.Seconds(0.6);
            const auto walls = Home::Scene().GetWalls().ToList();
            EXPECT_EQ(
                std::any_of(walls.begin(), walls.end(),
                            [](const auto& wall) { return wall->GetWallVisibility().m_isWallTransparent; }),
                isOpen)
                << pitch;
        }
    }
}

TEST_F(BesidePanelsTest, ShowsTheWallsOfASmallRoomBesideThePanelOfALargeScreen) {
    Home::Scene().GetLocations().ToList().front()->DestroyMe();
    Home::Rectangle(0, 0, 5, 4);
    home.application.display.shape.size = {1920, 1080};
    panel.Dock(engine::Align::Right, 472);
    BrokerEventManager::editorModeOnEvent.Raise();
    camera.SetMode(camera.orbitController.get(), false, false);
    home.application.Frames(2);
    Open(true);
    home.application.Seconds(0.6);
    const engine::Rect free = FreeView::OnScreen(), seen = HomeOnScreen();
    EXPECT_TRUE(free.Contains({seen.x, seen.y}) && free.Contains({seen.Right(), seen.Top()}));
    EXPECT_GT(ShareOf(free), 0.85f) << "no smaller than it has to be";
}

TEST_F(BesidePanelsTest, ShowsAllOfASelectedWallBesideItsPanel) {
    Home::Scene().GetLocations().ToList().front()->DestroyMe();
    Location& room = Home::Rectangle(0, 0, 4, 3);
    panel.Dock(engine::Align::Right, 472);
    for (int i = 0; i < 4; ++i) {
        BrokerEventManager::editorModeOnEvent.Raise();
        camera.SetMode(camera.panController.get(), false, false);
        camera.SetMode(camera.orbitController.get(), false, false);
        home.application.Frames(2);
        WallEntity& wall = WallOf(room, i);
        SceneEvents::Trigger_EntitySelected(wall);
        Open(true);
        home.application.Seconds(0.6);
        for (const auto& corner : {wall.m_startVertex, wall.m_endVertex}) {
            for (const float height : {0.0f, wall.height}) {
                const Vector3 end = corner->GetPosition();
                EXPECT_TRUE(FreeView::OnScreen().Contains(OnScreen({end.x, height, end.z}))) << i;
            }
        }
        SceneEvents::Trigger_SelectionCleared();
        Open(false);
        home.application.Seconds(0.6);
    }
}

TEST_F(BesidePanelsTest, ShowsAllOfTheHomeAfterAWalkInWhichTheDeviceWasTurned) {
    for (CameraBaseState* view : {static_cast<CameraBaseState*>(camera.panController.get()),
                                  static_cast<CameraBaseState*>(camera.orbitController.get())}) {
        for (const Vector2 size : {Vector2{844, 390}, {390, 844}}) {
            home.application.display.shape.size = size;
            camera.SetMode(view, false, false);
            camera.ResetCamera();
            home.application.Seconds(1);
            ASSERT_TRUE(SeesWholeHomeIn(FreeView::OnScreen()));
            camera.fpsController->StartWalk({{0, 1.7f, 0}, {}});
            home.application.Seconds(1);
            home.application.display.shape.size = {size.y, size.x};
            home.application.Seconds(1);
            camera.fpsController->SetPreviousCameraState();
            home.application.Seconds(1);
            EXPECT_TRUE(SeesWholeHomeIn(FreeView::OnScreen())) << size.x;
            EXPECT_GT(ShareOf(FreeView::OnScreen()), 0.5f) << size.x;
        }
    }
}

TEST_F(BesidePanelsTest, ShowsAllOfANewHomeInThePlanThatIsOpen) {
    camera.panController->ZoomAbout({700, 500}, 2);
    home.application.Frames(2);
    ASSERT_FALSE(SeesWholeHomeIn(FreeView::OnScreen()));
    BrokerEventManager::editorModeOnEvent.Raise();
    home.application.Frames(2);
    EXPECT_TRUE(SeesWholeHomeIn(FreeView::OnScreen()));
}

TEST_F(BesidePanelsTest, ShowsAllOfANewHomeWhereverItStands) {
    Home::Rectangle(5, -3, 6, 10);
    for (const Vector2 size : {Vector2{1440, 900}, {390, 844}}) {
        home.application.display.shape.size = size;
        BrokerEventManager::editorModeOnEvent.Raise();
        camera.SetMode(camera.panController.get(), false, false);
        camera.SetMode(camera.orbitController.get(), false, true);
        home.application.Seconds(1.5);
        const engine::Rect free = FreeView::OnScreen();
        EXPECT_TRUE(SeesWholeHomeIn(free) && free.Contains(OnScreen({11, 0, 7}))) << size.x;
        EXPECT_GT(ShareOf(free), 0.9f) << "it is seen as large as it can be, at " << size.x;
        EXPECT_LT(Vector2::Distance(HomeOnScreen().Center(), free.Center()), 2) << "in the middle";
    }
}

TEST_F(BesidePanelsTest, ReturnsToTheViewAroundTheHomeWithoutAPanelThatWasOpenThere) {
    camera.SetMode(camera.orbitController.get(), false, false);
    home.application.Seconds(1);
    const Vector3 before = camera.Pose().Position();
    Open(true);
    home.application.Seconds(0.6);
    Open(false);
    camera.SetMode(camera.panController.get(), false, true);
    home.application.Seconds(1);
    camera.SetMode(camera.orbitController.get(), false, true);
    home.application.Seconds(1);
    EXPECT_LT(Vector3::Distance(camera.Pose().Position(), before), 0.01f);
}

TEST_F(BesidePanelsTest, MakesRoomForAPanelThatOpensWhileTheViewChanges) {
    for (CameraBaseState* view : {static_cast<CameraBaseState*>(camera.orbitController.get()),
                                  static_cast<CameraBaseState*>(camera.panController.get())}) {
        camera.SetMode(view, false, true);
        home.application.Seconds(0.3);
        for (const bool isOpen : {true, false}) {
            Open(isOpen);
            home.application.Seconds(1.5);
            EXPECT_TRUE(SeesWholeHomeIn(FreeView::OnScreen())) << isOpen;
            EXPECT_NEAR(HomeOnScreen().Center().x, FreeView::OnScreen().Center().x, 8) << isOpen;
        }
    }
}

TEST_F(BesidePanelsTest, LeavesAloneWhatHasBeenCentredWhileThePanelCloses) {
    Open(true);
    home.application.Seconds(0.6);
    Open(false);
    camera.ResetCamera();
    const Vector3 centred = camera.Pose().Position();
    home.application.Seconds(0.6);
    EXPECT_EQ(camera.Pose().Position(), centred);
}

struct Page final : CompleteView {
    void InitializeView() override { engine::build::TextButton(Owner(), "Pagar", {}); }
};

// Behind the page, which has no bars; and a phone's keyboard has come and gone.
TEST_F(BesidePanelsTest, LeavesTheHomeWhereItWasBehindAPage) {
    engine::build::Piece bar = engine::build::Element(engine::Canvas::Make("Bars"), "Bar");
    bar.Dock(engine::Align::Bottom, 150).Add<CoversView>();
    UIEvents::OnShowHideCameraBar.Add(&listener, [&](bool isVisible, const auto&) {
        static_cast<engine::SceneObject&>(bar).SetActive(isVisible);
    });
    auto& pages = engine::Canvas::Make("Pages", 1).Add<CompletePanelManager>();
    pages.SetTemplate<Page>(CompletePanelType::Payment);
    home.application.display.shape.size = {390, 844};
    for (CameraBaseState* view : {static_cast<CameraBaseState*>(camera.panController.get()),
                                  static_cast<CameraBaseState*>(camera.orbitController.get())}) {
        camera.SetMode(view, false, false);
        camera.ResetCamera();
        home.application.Seconds(1);
        const engine::Rect before = HomeOnScreen();
        Open(true);
        Open(false);
        pages.OpenPanel(CompletePanelType::Payment, true);
        for (const float height : {500.0f, 844.0f}) {
            home.application.display.shape.size.y = height;
            home.application.Seconds(0.6);
        }
        pages.CloseAllPanels();
        home.application.Seconds(0.6);
        EXPECT_LT(Vector2::Distance(HomeOnScreen().Center(), before.Center()), 0.5f);
        EXPECT_NEAR(HomeOnScreen().width, before.width, 0.5f);
    }
}

TEST_F(BesidePanelsTest, WaitsWhileSomethingIsDragged) {
    camera.SetNullState();
    Open(true);
    const Vector3 before = camera.Pose().Position();
    home.application.Seconds(0.6);
    EXPECT_EQ(camera.Pose().Position(), before);
    camera.SetPreviousMode();
    home.application.Seconds(0.6);
    EXPECT_NE(camera.Pose().Position(), before);
}

}  // namespace
}  // namespace app::test
