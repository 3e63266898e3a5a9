// How panels come, go and lead back to each other.
#include <gtest/gtest.h>

#include "app/core/texts/location_controller.h"
#include "app/editing/edition_manager.h"
#include "app/frame/bars/top_panel_manager.h"
#include "app/frame/panels/side_panel_manager.h"
#include "app/frame/walk/walk_mode_ui.h"
#include "app/home/rooms/test_rooms.h"
#include "app/home/scene_events.h"
#include "app/home/world_manager.h"
#include "app/interface.h"
#include "app/ui/events/editing_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/free_view.h"
#include "app/ui/hint_popup_controller.h"
#include "app/ui/layers.h"
#include "app/ui/panels/component_header.h"
#include "app/ui/pointer/scene_pointer.h"
#include "app/view/cameras/fps_camera_controller.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/pan_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/scenery.h"
#include "engine/graphics/camera.h"
#include "engine/time/tween.h"
#include "engine/ui/interface.h"
#include "headless/robot.h"

namespace app {
namespace {

// Remembers what was typed.
class Note final : public PanelComponent {
public:
    Note() : PanelComponent(ComponentType::SEARCH) {}
    void Build() { field = engine::build::Field(Owner(), "Nota"); }
    std::any CollectData() const override { return field->Text(); }
    void Restore(const std::any& text) override { field->SetText(std::any_cast<std::string>(text)); }

private:
    engine::Ref<engine::InputField> field;
};

template <PanelType TYPE>
class TestPanel final : public Panel {
    void Populate(const Options& args) override {
        Add<ComponentHeader>("Panel " + std::to_string(static_cast<int>(TYPE)) +
                             OptionAt<std::string>(args, 0));
        Add<Note>();
    }
};

class Panels : public testing::Test {
protected:
    static constexpr PanelContainer SIDE = PanelContainer::SIDE;

    Panels() {
        auto& side = *engine::Scene::Find<SidePanelManager>();
        side.SetPanel<TestPanel<PanelType::ASSETS>>(PanelType::ASSETS);
        side.SetPanel<TestPanel<PanelType::WALL>>(PanelType::WALL);
        side.SetPanel<TestPanel<PanelType::INSPECTOR>>(PanelType::INSPECTOR);
        UIEvents::OnPanelShown.Add(&listener, [this](PanelContainer, PanelType type) { shown = type; });
    }

    void Open(PanelType type, const Options& args = {}) {
        UIEvents::Trigger_OpenPanel(SIDE, type, args);
        application.Frames();
    }
    void OpenInside(PanelType type, const Options& args = {}) {
        UIEvents::Trigger_OpenInternalPanel(SIDE, type, args);
        application.Frames();
    }
    float Left() {
        const auto* panel = engine::Scene::Find<Panel>();
        return panel ? panel->Get<engine::RectTransform>()->OnScreen().x : -1;
    }

    headless::Application application{MakeInterface};
    headless::Robot user{application};
    engine::Object listener;
    PanelType shown = PanelType::NONE;
};

TEST_F(Panels, SlideOutOfTheBarAndBackIntoIt) {
    const float width = engine::Host::Current().display.Shape().size.x;
    Open(PanelType::ASSETS);
    EXPECT_GT(Left(), width - 200);
    application.Seconds(0.6);
    EXPECT_EQ(Left(), width - 72 - 384);
    EXPECT_EQ(shown, PanelType::ASSETS);

    user.Tap("Cerrar");
    EXPECT_EQ(shown, PanelType::NONE);
    application.Seconds(0.2);
    UIEvents::Trigger_AnimOpenPanel(SIDE);  // before it was gone
    application.Seconds(0.6);
    EXPECT_EQ(Left(), width - 72 - 384);
    UIEvents::Trigger_AnimClosePanel(SIDE);
    application.Seconds(0.6);
    EXPECT_FALSE(user.CanUse("Cerrar")) << "also for the keyboard";

    user.Frames();
    UIEvents::Trigger_AnimOpenPanel(SIDE);
    application.Seconds(0.6);
    EXPECT_TRUE(user.Sees("Panel 0")) << "what was closed comes back as it was";
}

TEST(Layout, LeavesRoomForTheHomeInTheWindowOfAComputer) {
    const std::pair<engine::Vector2, BuildPlatform> cases[] = {{{1280, 800}, BuildPlatform::Desktop},
                                                               {{960, 470}, BuildPlatform::Tablet},
                                                               {{960, 400}, BuildPlatform::Mobile},
                                                               {{640, 800}, BuildPlatform::Mobile}};
    for (const auto& [window, layout] : cases) {
        headless::Application application;
        application.display.shape = {window, {0, 0, window.x, window.y}, 1};
        MakeInterface();
        EXPECT_EQ(CurrentPlatform(), layout) << window.x << " x " << window.y;
    }
}

TEST(PanelsOnAPhone, StandBesideTheHomeWhileItLiesOnItsSide) {
    headless::Application phone;
    phone.device.isHandheld = true;
    for (const engine::Vector2 screen : {engine::Vector2{844, 390}, {390, 844}, {844, 390}}) {
        phone.display.shape = {screen, {0, 0, screen.x, screen.y}, 1};
        phone.Frames();
        if (!engine::Scene::Find<SidePanelManager>()) MakeInterface();
        UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::RULER, {});
        phone.Seconds(0.6);
        const engine::Rect panel = engine::Scene::Find<Panel>()->Get<engine::RectTransform>()->OnScreen();
        const bool isOnItsSide = screen.x > screen.y;
        EXPECT_EQ(panel, isOnItsSide ? (engine::Rect{432, 0, 344, 334}) : (engine::Rect{0, 68, 390, 430}));
    }
    LocationController texts([](auto) {});
    texts.ProcessCurrentLocations("id,english\nHINT_00,Draw a line\n");
    HintPopupController::Instance()->ShowHintPopupLocation("HINT_00");
    phone.Seconds(0.5);
    const auto labels = engine::Scene::FindAll<engine::Label>();
    const auto hint = std::find_if(labels.begin(), labels.end(),
                                   [](const engine::Label* label) { return label->Text() == "Draw a line"; });
    ASSERT_NE(hint, labels.end());
    const engine::Rect bubble = (*hint)->Element().Parent()->OnScreen();
    EXPECT_LT(bubble.Right(), 432) << "hints leave the panel free";
    EXPECT_GT(bubble.Bottom(), 322) << "and the home, which is low already";
}

TEST(PanelsOnAPhone, LeaveTheHomeInSightUnlessAKeyboardTakesItsRoom) {
    headless::Application phone;
    phone.device.isHandheld = true;
    phone.display.shape = {{390, 844}, {0, 0, 390, 844}, 1};
    phone.Frames();
    MakeInterface();
    UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::RULER, {});
    for (const auto& [height, left] :
         {std::pair{844.0f, 290.0f}, {664, 160}, {560, 160}, {460, 0}, {360, 0}}) {
        phone.display.shape = {{390, height}, {0, 0, 390, height}, 1, 844 - height};
        phone.Seconds(0.6);
        const engine::Rect panel = engine::Scene::Find<Panel>()->Get<engine::RectTransform>()->OnScreen();
        EXPECT_FLOAT_EQ(height - 56 - panel.Top(), left) << height;
        EXPECT_EQ(panel.width, 390) << "it doesn't move beside the home while somebody types";
    }
}

TEST(PanelsOnAPhone, CanBeClosedBelowAHint) {
    headless::Application phone;
    phone.device.isHandheld = true;
    phone.display.shape = {{390, 844}, {0, 0, 390, 844}, 1};
    MakeInterface();
    engine::Scene::Find<SidePanelManager>()->SetPanel<TestPanel<PanelType::ASSETS>>(PanelType::ASSETS);
    auto& cart = engine::Canvas::Make("Menu", Layers::MENU).Add<TopPanelManager>();
    cart.SetPanel<TestPanel<PanelType::BUY_CART>>(PanelType::BUY_CART);
    LocationController texts([](auto) {});
    texts.ProcessCurrentLocations(
        "id,english\n"
        "HINT_00,There is nowhere to put it in the middle of the view. Try again\n");
    HintPopupController::Instance()->ShowHintPopupLocation("HINT_00");
    headless::Robot user{phone};
    PanelType shown = PanelType::NONE;
    engine::Object listener;
    UIEvents::OnPanelShown.Add(&listener, [&](PanelContainer, PanelType type) { shown = type; });
    for (const engine::Vector2 screen : {engine::Vector2{390, 844}, {360, 640}, {320, 568}}) {
        phone.display.shape = {screen, {0, 0, screen.x, screen.y}, 1};
        for (const auto& [container, panel] : {std::pair{PanelContainer::TOP, PanelType::BUY_CART},
                                               {PanelContainer::SIDE, PanelType::ASSETS}}) {
            UIEvents::Trigger_OpenPanel(container, panel, {});
            phone.Seconds(1);
            ASSERT_EQ(shown, panel);
            const auto buttons = engine::Scene::Find<ClearOfHints>()->Owner().GetAllBelow<engine::Button>();
            user.TapAt(buttons.back()->Element().OnScreen().Center());  // its cross
            phone.Seconds(1);
            EXPECT_EQ(shown, PanelType::NONE) << screen.x << " x " << screen.y;
        }
    }
}

TEST(PanelsOnAPhone, CanBeClosedOnAWalk) {
    headless::Application phone;
    phone.device.isHandheld = true;
    MakeInterface();
    EditionManager::Instance();
    WorldManager::Instance()->CreateSceneHierarchy();
    SceneCameraManager& camera = MakeScenery();
    engine::Canvas::Make("Walk", Layers::BARS).Add<WalkModeUI>();
    headless::Robot user{phone};
    for (const engine::Vector2 screen : {engine::Vector2{844, 390}, {390, 844}, {390, 460}}) {
        phone.display.shape = {screen, {0, 0, screen.x, screen.y}, 1};
        camera.fpsController->StartWalk({});
        phone.Seconds(1);
        UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::ENVIRONMENT, {});
        phone.Seconds(0.6);
        user.Tap("Cerrar");  // which nothing covers
        phone.Seconds(0.6);
        user.Tap("Salir del paseo");
        phone.Seconds(1);
    }
}

class LowPanel final : public Panel {
    void Populate(const Options&) override { Add<ComponentHeader>("Sofá"); }
    bool OpensLow() const override { return true; }
};

TEST(PanelsOnAPhone, OpenLowAndArePulledUp) {
    headless::Application phone;
    phone.device.isHandheld = true;
    phone.display.shape = {{390, 844}, {0, 0, 390, 844}, 1};
    phone.Frames();
    MakeInterface();
    headless::Robot user{phone};
    engine::Scene::Find<SidePanelManager>()->SetPanel<LowPanel>(PanelType::INSPECTOR);
    const auto height = [&] {
        phone.Seconds(0.6);
        return engine::Scene::Find<Panel>()->Get<engine::RectTransform>()->OnScreen().height;
    };
    const auto open = [&] {
        UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::INSPECTOR, {});
        return height();
    };
    const float low = open();
    EXPECT_LT(low, 200);
    user.Drag({150, 68 + low - 30}, {150, 68 + low + 60});
    EXPECT_EQ(height(), 430);
    EXPECT_EQ(open(), 430) << "also for the next object";
    user.Tap("Ver menos");
    EXPECT_EQ(height(), low);
    user.Tap("Ver más");
    EXPECT_EQ(height(), 430);
    user.Tap("Cerrar");
    phone.Seconds(0.6);
    EXPECT_EQ(open(), low);
}

// Whoever carries something there sees enough of its floor, and afterwards what was there before.
TEST(PanelsOnAPhone, LeaveTheHomeToWhatIsCarriedIntoIt) {
    struct Hand : PointerUser {
        bool TakesPress() override { return false; }
        void EndDrag() override { hasPlaced = true; }
        bool hasPlaced = false;
    } hand;
    test::Home home;
    headless::Application& phone = home.application;
    phone.device.isHandheld = true;
    phone.display.shape.size = {390, 844};
    MakeInterface();
    EditionManager::Instance();
    SceneCameraManager& camera = MakeScenery();
    const engine::Camera& lens = *camera.Get<engine::Camera>();
    home.Rectangle(0, 0, 6, 4);
    ASSERT_EQ(CurrentPlatform(), BuildPlatform::Mobile);
    engine::Scene::Find<SidePanelManager>()->SetPanel<TestPanel<PanelType::ASSETS>>(PanelType::ASSETS);
    headless::Robot user{phone};
    const auto floor = [&] {
        engine::Bounds seen;
        for (const engine::Vector3 corner : {engine::Vector3{}, {6, 0, 0}, {0, 0, 4}, {6, 0, 4}})
            seen.Include(lens.WorldToScreen(corner));
        return seen;
    };
    for (const engine::Vector2 screen : {engine::Vector2{390, 844}, {360, 640}, {640, 360}}) {
        phone.display.shape = {screen, {0, 0, screen.x, screen.y}, 1};
        for (const bool inPlan : {true, false}) {
            SCOPED_TRACE(std::to_string(screen.x) + (inPlan ? ", plan" : ", 3D"));
            UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::ASSETS, {});
            phone.Seconds(0.6);
            inPlan ? camera.SetMode(camera.panController.get(), false, false)
                   : camera.SetMode(camera.orbitController.get(), false, false);
            phone.Seconds(0.6);
            const engine::Bounds before = floor();
            user.Hold({screen.x / 2, 120}, 0.1);
            ScenePointer::Instance()->TakeFromInterface(hand);
            phone.Seconds(0.6);
            const engine::Bounds large = floor();
            if (inPlan) {  // where the hand is on its way to a room
                EXPECT_LT(engine::Vector3::Distance(large.min, before.min), 0.5f);
                EXPECT_LT(engine::Vector3::Distance(large.max, before.max), 0.5f);
            } else {
                EXPECT_GT(large.Size().x, std::min(screen.x, screen.y) / 2);
            }
            EXPECT_GT(large.min.y, FreeView::OnScreen().Bottom());
            UIEvents::Trigger_PanelShown(PanelContainer::SIDE, PanelType::ASSETS);  // is told once more
            phone.Seconds(0.6);
            EXPECT_LT(engine::Vector3::Distance(floor().min, large.min), 0.5f);
            user.Release();
            EXPECT_FALSE(hand.hasPlaced) << "where it was picked up";
            phone.Seconds(0.6);
            EXPECT_LT(engine::Vector3::Distance(floor().min, before.min), 0.5f);
            EXPECT_LT(engine::Vector3::Distance(floor().max, before.max), 0.5f);
        }
    }
}

TEST(PanelsOnAPhone, TheOneToBuildWithComesBackAfterARoomThatWasRefused) {
    constexpr auto KITCHEN = "Cocina 9 m²";
    test::Home home;
    headless::Application& phone = home.application;
    phone.device.isHandheld = true;
    phone.display.shape.size = {390, 844};
    MakeInterface();
    const engine::Camera& lens = *MakeScenery().Get<engine::Camera>();
    home.Rectangle(0, 0, 6, 4);
    phone.Frames(2);
    headless::Robot user{phone};
    UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::BUILD, {});
    phone.Seconds(0.6);
    user.Hold(user.PlaceOf(KITCHEN), 0.4);
    user.MoveTo({200, 600});
    phone.Seconds(1);
    EXPECT_FALSE(user.CanUse(KITCHEN)) << "it would cover the plan";
    const engine::Vector3 onWall = lens.WorldToScreen({0, 0, 2});
    user.MoveTo({onWall.x + 35, onWall.y - 35});
    user.Release();
    phone.Seconds(1);
    EXPECT_EQ(home.Scene().GetLocationCount(), 1);
    EXPECT_TRUE(user.CanUse(KITCHEN));
}

TEST(PanelsOnAPhone, LeaveTheRoomThatPeopleWorkOnInSightWhenItIsTurned) {
    test::Home home;
    headless::Application& phone = home.application;
    phone.device.isHandheld = true;
    phone.display.shape.size = {390, 844};
    MakeInterface();
    SceneCameraManager& camera = MakeScenery();
    const engine::Camera& lens = *camera.Get<engine::Camera>();
    home.Rectangle(-12, 0, 6, 4);
    home.Rectangle(6, 0, 6, 4);
    Location& room = home.Rectangle(-3, 0, 6, 4);
    phone.Frames(2);
    for (CameraBaseState* view : {static_cast<CameraBaseState*>(camera.panController.get()),
                                  static_cast<CameraBaseState*>(camera.orbitController.get())}) {
        for (const engine::Vector2 screen : {engine::Vector2{390, 844}, {844, 390}}) {
            phone.display.shape.size = screen;
            camera.SetMode(view, false, false);
            camera.ResetCamera();
            phone.Seconds(1);
            const auto width = [&] {
                return lens.WorldToScreen({3, 0, 2}).x - lens.WorldToScreen({-3, 0, 2}).x;
            };
            while (width() < 0.95f * std::min(screen.x, 420.0f)) camera.SetZoom(0.1f);
            SceneEvents::Trigger_EntitySelected(room);
            UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::ENVIRONMENT, {});
            phone.Seconds(0.6);
            phone.display.shape.size = {screen.y, screen.x};
            phone.Seconds(0.6);
            for (const engine::Vector3 corner :
                 {engine::Vector3{-3, 0, 0}, {3, 0, 0}, {-3, 0, 4}, {3, 0, 4}}) {
                const engine::Vector3 seen = lens.WorldToScreen(corner);
                EXPECT_TRUE(FreeView::OnScreen().Contains({seen.x, seen.y})) << screen.x;
            }
            UIEvents::Trigger_AnimClosePanel(PanelContainer::SIDE);
            SceneEvents::Trigger_SelectionCleared();
            phone.Seconds(0.6);
        }
    }
}

TEST_F(Panels, FadeInTheirPlaceForPeopleWhoWantLessMotion) {
    engine::Motion::isReduced = true;
    const float width = engine::Host::Current().display.Shape().size.x;
    Open(PanelType::ASSETS);
    EXPECT_EQ(Left(), width - 72 - 384);
    application.Seconds(0.15);
    EXPECT_TRUE(user.CanUse("Cerrar"));
    user.Tap("Cerrar");
    application.Seconds(0.15);
    EXPECT_FALSE(user.CanUse("Cerrar"));
    engine::Motion::isReduced = false;
}

TEST_F(Panels, HaveTheKeyboardWhileTheyAreOpen) {
    engine::SceneObject& canvas = engine::Canvas::Make("Bar");
    engine::build::TextButton(canvas, "Menú", {});  // the first control of all
    engine::build::Piece bar = engine::build::TextButton(canvas, "Paneles", {});
    auto& button = bar.Get<engine::Control>();
    engine::Interface::Select(&button);
    Open(PanelType::ASSETS);
    EXPECT_EQ(engine::Interface::Selected()->Name(), "Cerrar");
    Open(PanelType::WALL);
    application.Seconds(0.6);
    user.Tap("Cerrar");
    EXPECT_EQ(engine::Interface::Selected(), &button);
}

// On phones it would cover them.
TEST_F(Panels, OpenWithoutAKeyboardOnTheScreen) {
    class SearchPanel final : public Panel {
        void Populate(const Options&) override {
            Add<Note>();
            Add<ComponentHeader>("Sofás");
        }
    };
    engine::Scene::Find<SidePanelManager>()->SetPanel<SearchPanel>(PanelType::MATERIAL_FLOOR);
    Open(PanelType::MATERIAL_FLOOR);
    EXPECT_EQ(engine::Interface::Selected()->Name(), "Cerrar");
}

TEST_F(Panels, AnOpenedPanelIsntRemovedWithTheOneBeforeIt) {
    Open(PanelType::ASSETS);
    application.Seconds(0.6);
    UIEvents::Trigger_KillAnyOpenPanel();
    application.Seconds(0.6);
    Open(PanelType::WALL);
    application.Seconds(1);
    EXPECT_TRUE(user.CanUse("Cerrar"));
    EXPECT_FALSE(user.Sees("Panel 0"));

    UIEvents::Trigger_KillAnyOpenPanel();
    application.Seconds(1);
    UIEvents::Trigger_AnimOpenPanel(SIDE);
    application.Seconds(0.6);
    EXPECT_FALSE(user.Sees("Panel")) << "nothing is left to open";
}

TEST_F(Panels, LeadBackToWhereTheyWereOpenedFrom) {
    Open(PanelType::ASSETS, {std::string(" A")});
    OpenInside(PanelType::WALL, {std::string(" B")});
    OpenInside(PanelType::WALL, {std::string(" C")});
    UIEvents::Trigger_OpenPreviousInternalPanel(SIDE, {});
    EXPECT_TRUE(user.Sees("Panel 8 B"));
    UIEvents::Trigger_OpenPreviousInternalPanel(SIDE, {});
    EXPECT_TRUE(user.Sees("Panel 0 A"));
    OpenInside(PanelType::WALL);
    OpenInside(PanelType::WALL);
    UIEvents::Trigger_OpenPreviousInternalPanelLevel(SIDE, 2, {});  // there are only two
    EXPECT_FALSE(user.Sees("Panel 0"));
    UIEvents::Trigger_OpenPreviousInternalPanelLevel(SIDE, 0, {});
    EXPECT_TRUE(user.Sees("Panel 0 A"));
    UIEvents::Trigger_OpenPreviousInternalPanel(SIDE, {});
    EXPECT_TRUE(user.Sees("Panel 0 A")) << "there is no way back from the first";

    OpenInside(PanelType::WALL);
    Open(PanelType::WALL);
    UIEvents::Trigger_OpenPreviousInternalPanel(SIDE, {});
    EXPECT_FALSE(user.Sees("Panel 0"));
}

TEST_F(Panels, AreAsTheyWereAfterALookAtTheInspector) {
    Open(PanelType::ASSETS);
    user.Type("Nota", "sofá");
    UIEvents::Trigger_KillPanel(PanelType::WALL, true);  // isn't open
    UIEvents::Trigger_KillPanel(PanelType::ASSETS, true);
    Open(PanelType::INSPECTOR);
    EXPECT_FALSE(user.Sees("sofá"));
    Open(PanelType::INSPECTOR);
    UIEvents::Trigger_OpenPreviousPanel(SIDE, {});
    application.Frames();
    EXPECT_TRUE(user.Sees("Panel 0") && user.Sees("sofá"));

    UIEvents::Trigger_SetPanelStatus(nullptr);
    Open(PanelType::ASSETS);
    EXPECT_FALSE(user.Sees("sofá"));
}

TEST_F(Panels, AreGoneAtOnceWhenTheProjectChanges) {
    Open(PanelType::ASSETS);
    application.Seconds(0.6);
    UIEvents::Trigger_ResetUI();
    application.Frames();
    EXPECT_FALSE(user.Sees("Panel"));
    EXPECT_EQ(shown, PanelType::NONE);
    UIEvents::Trigger_OpenPreviousPanel(SIDE, {});
    application.Frames();
    EXPECT_FALSE(user.Sees("Panel"));
}

TEST_F(Panels, HideAndShowTheirPartsByKind) {
    Open(PanelType::ASSETS);
    UIEvents::Trigger_HideComponent(ComponentType::SEARCH);
    application.Frames();
    EXPECT_TRUE(user.CanUse("Cerrar") && !user.CanUse("Nota"));
    UIEvents::Trigger_ShowComponent(ComponentType::SEARCH);
    application.Frames();
    EXPECT_TRUE(user.CanUse("Nota"));
}

}  // namespace
}  // namespace app
