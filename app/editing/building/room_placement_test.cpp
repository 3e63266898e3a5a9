// Rooms that are carried from their tile into the plan.
#include <gtest/gtest.h>

#include <regex>

#include "app/catalogue/test_catalogue.h"
#include "app/commands/job_manager.h"
#include "app/commands/location_installation_job_command.h"
#include "app/core/broker_event_manager.h"
#include "app/core/settings/configuration_installer.h"
#include "app/editing/building/place_instance_mode.h"
#include "app/editing/building/room_place_holder_controller.h"
#include "app/editing/edition_manager.h"
#include "app/editing/picking/picker_mode.h"
#include "app/home/records/location_data.h"
#include "app/home/records/molding_data.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/location_data_builder.h"
#include "app/home/shell/wall_entity.h"
#include "app/interface.h"
#include "app/placement/lines_renderer_controller.h"
#include "app/ui/events/browser_events.h"
#include "app/ui/events/panel_events.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/test_view.h"
#include "engine/graphics/line_renderer.h"
#include "engine/io/record_json.h"

namespace app {
namespace {

using engine::Vector2;
using engine::Vector3;

constexpr auto KITCHEN = "Cocina 9 m²";
constexpr float HALF = 1.55f;  // of the kitchen, to the middles of its walls

class RoomPlacement : public testing::Test, public TestView {
protected:
    explicit RoomPlacement(bool isHandheld = false) {
        application.device.isHandheld = isHandheld;
        user.tool = isHandheld ? engine::PointerEvent::Tool::Touch : engine::PointerEvent::Tool::Mouse;
        MakeInterface();
        for (const Vector3 corner : {Vector3{-7, 0, -4}, Vector3{-2, 0, -4}}) {
            const float width = corner.x < -6 ? 5 : 2.5f;
            first.emplace_back(LocationDataBuilder::BuildLocation(*LocationDataBuilder::CreateLocationData(
                {corner, corner + Vector3{0, 0, width}, corner + Vector3{width, 0, width},
                 corner + Vector3{width, 0, 0}})));
        }
        OpenPanel();
    }
    void OpenPanel() {
        UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::BUILD, {});
        application.Seconds(0.6);
    }

    static const SceneHierarchyIterator& Home() { return *WorldManager::Instance()->hierarchyIterator; }
    static int Rooms() { return Home().GetLocationCount(); }
    // The one that has come since.
    Location& NewRoom() const {
        for (Location& room : Home().GetLocations()) {
            if (std::find(first.begin(), first.end(), &room) == first.end()) return room;
        }
        throw std::runtime_error("There is no new room");
    }
    Vector3 Middle() const {
        engine::Bounds area;
        for (const Vector3 corner : NewRoom().GetLocationBehaviour()->GetVerticesPositionInSequence())
            area.Include(corner);
        return area.Center();
    }
    static bool IsCarrying() {
        const auto editing = EditionManager::Instance();
        return editing->GetCurrentMode() == editing->placeInstanceMode.get();
    }
    // Where the pointer has to be for the room to be in this place.
    Vector2 At(float x, float z) const {
        const Vector3 place = camera.WorldToScreen({x, 0, z});
        const float beside = application.device.isHandheld ? 35 : 0;
        return {place.x + beside, place.y - beside};
    }
    void Carry(float x, float z) {
        OpenPanel();  // it has made way for the last room, and the home has moved along with it
        user.Hold(user.PlaceOf(KITCHEN), 0.4);
        user.MoveTo(At(x, z));
        user.Frames();
    }
    void Touch(engine::PointerEvent::Kind kind, Vector2 position) {
        application.engine.Receive(
            engine::PointerEvent{kind, engine::PointerEvent::Tool::Touch, 2, 0, position});
        user.Frames();
    }

    // Of outlines and guides.
    static bool ShowsLines() {
        const auto isShown = [](const auto& controller) {
            const auto lines = controller->Owner().template GetAllBelow<engine::LineRenderer>();
            return std::any_of(lines.begin(), lines.end(), [](const auto* line) { return line->IsActive(); });
        };
        return isShown(RoomPlaceHolderController::Instance()) || isShown(LinesRendererController::Instance());
    }

    TestServer server;
    std::vector<engine::Ref<Location>> first;
};

struct OnTablet : RoomPlacement {
    OnTablet() : RoomPlacement(true) {}
};

struct WithMouse : RoomPlacement {};

TEST_F(OnTablet, RoomsStandWhereTheyMay) {
    const struct {
        const char* what;
        Vector2 held;                   // the room's middle
        std::optional<Vector2> stands;  // nothing: nowhere
    } cases[] = {
        {"free", {1.3f, 2.7f}, {{1.3f, 2.7f}}},
        {"at a corner of a room", {0.5f + HALF + 0.07f, -1.5f - HALF - 0.05f}, {{0.5f + HALF, -1.5f - HALF}}},
        {"at a wall of a room", {-0.1f, -1.5f + HALF + 0.06f}, {{-0.1f, -1.5f + HALF}}},
        {"inside a large room", {-4.3f, -1.7f}, {{-4.3f, -1.7f}}},
        {"across walls", {-2.5f, 0}, {}},
        {"across a smaller room", {-0.5f, -2.2f}, {}},
    };
    for (const auto& [what, held, stands] : cases) {
        SCOPED_TRACE(what);
        const int before = Rooms();
        Carry(held.x, held.y);
        user.Release();
        EXPECT_FALSE(IsCarrying());
        application.Seconds(0.2);
        ASSERT_EQ(Rooms(), before + (stands ? 1 : 0));
        if (!stands) continue;
        const Vector3 middle = Middle();
        EXPECT_NEAR(middle.x, stands->x, 0.002f);
        EXPECT_NEAR(middle.z, stands->y, 0.002f);
        JobManager::Instance()->UndoJob();
        user.Frames(2);
        EXPECT_EQ(Rooms(), before);
    }
}

TEST_F(OnTablet, RoomsAreLetGo) {
    using Kind = engine::PointerEvent::Kind;
    const struct {
        const char* what;
        std::function<void()> letGo;
    } cases[] = {
        {"by Escape", [&] { user.PressKey("Escape"); }},
        {"by a second finger", [&] { Touch(Kind::Down, At(0, 3)), Touch(Kind::Up, At(0, 3)); }},
        {"by whoever cancels drops", [] { UIEvents::Trigger_CancelDropObject(); }},
        {"by another mode", [] { EditionManager::Instance()->SetNullState(); }},
    };
    for (const auto& [what, letGo] : cases) {
        SCOPED_TRACE(what);
        Carry(1.3f, 2.95f);
        EXPECT_TRUE(IsCarrying() && ShowsLines());
        letGo();
        user.Release();
        EXPECT_FALSE(IsCarrying() || ShowsLines());
        application.Seconds(0.2);
        EXPECT_EQ(Rooms(), 2);
    }
}

TEST_F(OnTablet, ARoomThatIsCarriedIsTheSameAsOneThatIsTapped) {
    const auto record = [this] {
        const auto data = std::static_pointer_cast<LocationData>(NewRoom().GetData(true));
        // Each corner has an id of its own.
        return std::regex_replace(engine::WriteJson(*data), std::regex(R"("id":"[^"]*")"), "");
    };
    user.Tap(KITCHEN);
    ASSERT_TRUE(application.Until([] { return Rooms() == 3; }));
    const std::string tapped = record();
    const Vector3 middle = Middle();
    application.Seconds(1);
    JobManager::Instance()->UndoJob();
    application.Seconds(1);
    Carry(middle.x + 0.05f, middle.z + 0.05f);
    user.Release();
    ASSERT_TRUE(application.Until([] { return Rooms() == 3; }));
    EXPECT_EQ(record(), tapped);
}

TEST_F(OnTablet, RoomsThatArriveLateKeepClearOfOneAnotherAndOfOtherHomes) {
    // Without an answer the built-in settings count.
    ConfigurationInstaller::Instance().DownloadingAppSettings(
        [](const std::string&, const auto& onAnswer) { onAnswer(""); }, [] {});
    auto paint = std::make_shared<MaterialJson>();
    paint->_id = InstalledDefaultMaterials()->wallMaterialId;
    paint->low = MaterialLow();
    paint->low->albedo.android.etc2 = {.low = "paint", .medium = "paint", .high = "paint"};
    DataProvider::Instance().allConstructiveMaterialsData->materialsInfo.push_back(paint);
    server.held = {"paint"};
    user.Tap(KITCHEN);
    user.Tap(KITCHEN);
    application.Seconds(0.5);
    ASSERT_EQ(Rooms(), 2);
    server.Release("paint");
    ASSERT_TRUE(application.Until([] { return Rooms() == 4; }));
    std::vector<engine::Bounds> floors;
    for (Location& room : Home().GetLocations()) floors.push_back(room.GetFloorColliderBounds());
    const Vector3 apart = floors[3].Center() - floors[2].Center();
    EXPECT_GT(std::max(std::fabs(apart.x), std::fabs(apart.z)), 2 * HALF - 0.01f);

    server.held = {"paint"};
    application.Seconds(1);
    user.Tap(KITCHEN);
    BrokerEventManager::editorModeOnEvent.Raise();
    server.Release("paint");
    application.Seconds(0.5);
    EXPECT_EQ(Rooms(), 4);
}

TEST_F(OnTablet, ARoomInHandKeepsClearOfOneThatComesMeanwhile) {
    Carry(1.3f, 2.7f);
    JobManager::Instance()->AddJob(std::make_shared<LocationInstallationJobCommand>(
        LocationDataBuilder::CreateLocationData({{1, 0, 1.5f}, {1, 0, 4}, {4, 0, 4}, {4, 0, 1.5f}})));
    application.Seconds(0.2);
    ASSERT_EQ(Rooms(), 3);
    user.Release();
    application.Seconds(0.2);
    EXPECT_EQ(Rooms(), 3) << "it would lie across the other one";
}

TEST_F(OnTablet, ATileIsPulledHeldOrScrolled) {
    application.display.shape = {{1440, 500}, {0, 0, 1440, 500}, 1};
    user.Frames(2);
    const struct {
        const char* what;
        Vector2 way;
        double held;
        bool isCarried;
    } cases[] = {
        {"pulled out", {-40, 10}, 0, true},
        {"scrolled", {10, 40}, 0, false},
        {"held, then moved anywhere", {10, 40}, 0.35, true},
    };
    for (const auto& [what, way, held, isCarried] : cases) {
        OpenPanel();
        const Vector2 tile = user.PlaceOf(KITCHEN);
        user.Hold(tile, held);
        user.MoveTo(tile + way);
        EXPECT_EQ(IsCarrying(), isCarried) << what;
        user.Release();
        EXPECT_FALSE(IsCarrying()) << what;
        application.Seconds(0.2);
        EXPECT_EQ(Rooms(), 2) << what;
    }
    OpenPanel();
    user.Hold(user.PlaceOf(KITCHEN), 0.8);
    user.Release();  // no tap any more
    application.Seconds(0.2);
    EXPECT_EQ(Rooms(), 2);
}

TEST_F(WithMouse, ARoomGoesBackToThePanel) {
    Carry(1.3f, 2.7f);
    user.MoveTo(user.PlaceOf(KITCHEN));
    user.Release();
    EXPECT_FALSE(IsCarrying());
    application.Seconds(0.2);
    EXPECT_EQ(Rooms(), 2);
}

TEST_F(WithMouse, ARoomStaysInHandUntilItMayStandSomewhere) {
    Carry(-2.5f, 0);
    user.Release();
    EXPECT_TRUE(IsCarrying());
    user.TapAt(At(-2.4f, 0));  // nor there
    EXPECT_TRUE(IsCarrying());
    user.TapAt(At(1.3f, 2.7f));
    EXPECT_FALSE(IsCarrying());
    EXPECT_TRUE(application.Until([] { return Rooms() == 3; }));
    EXPECT_TRUE(manager.currentMode);  // the camera moves again
}

TEST_F(WithMouse, ATappedRoomLeavesNoWallSelectedThatItMayDivide) {
    PickerMode& picker = *EditionManager::Instance()->m_pickerMode;
    picker.Pick(first.front()->GetLocationGraph().WallList.front()->Owner());
    ASSERT_TRUE(picker.GetSelectedEntity());
    user.Tap(KITCHEN);
    EXPECT_TRUE(application.Until([] { return Rooms() == 3; }));
    EXPECT_FALSE(picker.GetSelectedEntity());
}

TEST_F(OnTablet, RoomsAreCarriedIntoThePlanFromAnyView) {
    manager.SetMode(manager.orbitController.get(), false, false);
    application.Seconds(1);
    Carry(0, 0);
    application.Seconds(1.5);
    EXPECT_TRUE(camera.IsOrthographic());
    user.MoveTo(At(-1, 2.7f));
    user.Release();
    EXPECT_TRUE(application.Until([] { return Rooms() == 3; }));
}

}  // namespace
}  // namespace app
