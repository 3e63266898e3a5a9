// How people give the floor or the wall that they tap another material.
#include <gtest/gtest.h>

#include "app/catalogue/test_catalogue.h"
#include "app/commands/job_manager.h"
#include "app/projects/molding_data.h"
#include "app/rooms/moldings/wall_moldings.h"
#include "app/rooms/test_rooms.h"
#include "app/scene/shell/wall_entity.h"
#include "app/ui/interface.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/test_view.h"
#include "engine/graphics/mesh_renderer.h"

namespace app::test {
namespace {

using engine::Vector3;

// Each test starts with a room of 4 by 3, seen from above, and a catalogue of two floor materials
// and one for walls. The catalogue is filled before the interface is made.
class MaterialsPanel : public testing::Test, public TestView {
protected:
    MaterialsPanel() {
        DataProvider::Instance().DeserializeConstructiveMaterialsJson(
            TestList("materialsInfo")
                .Add("oak", {"suelo", "madera"}, R"("name": "Roble", "low": {})")
                .Add("tile", {"suelo", "ceramica"}, R"("name": "Gres", "low": {})")
                .Add("brick", {"pared", "ladrillo"}, R"("name": "Ladrillo", "low": {})")
                .Json());
        MakeInterface();
        manager.SetMode(manager.orbitController.get(), false, false);
        const Vector3 from{2, 6, -6};
        // The direction is the point looked at minus the camera's place; that point is above the
        // middle of the floor.
        manager.PlaceCamera({from, engine::Quaternion::LookRotation(Vector3{2, 1, 1.5f} - from)});
        manager.orbitController->CheckMaterialTransparency();
        application.Frames();
    }
    // Takes a point in the room, not on the screen, and lets time pass so that the tap can take
    // effect.
    void TapInScene(Vector3 point) {
        const Vector3 place = camera.WorldToScreen(point);
        user.TapAt({place.x, place.y});
        application.Seconds(0.8);
    }

    TestServer server;
    Location& room = Home::Rectangle(0, 0, 4, 3);
};

TEST_F(MaterialsPanel, ATappedFloorGetsTheMaterialOfATappedTile) {
    const auto floor = [&] { return room.GetLocationBehaviour()->GetFloorMaterial()->name; };
    const std::string before = floor();
    TapInScene({1, 0, 1});
    EXPECT_FALSE(user.CanUse("Ladrillo")) << "it is for walls";
    // Lower case and only part of the name, so this also checks that the search is lenient about
    // both.
    user.Type("Buscar materiales", "rob");
    application.Frames(2);
    EXPECT_FALSE(user.CanUse("Gres"));
    user.Tap("Roble");
    application.Frames(2);
    EXPECT_EQ(floor(), "oak");
    JobManager::Instance()->UndoJob();
    application.Frames(2);
    EXPECT_EQ(floor(), before);
}

TEST_F(MaterialsPanel, ATappedWallOrTheWholeRoomGetsTheMaterialOfATappedTile) {
    const auto bricks = [&] {
        int count = 0;
        for (const auto& wall : room.GetLocationBehaviour()->GetWallList())
            count += wall->m_frontRenderer->SharedMaterial()->name.rfind("brick", 0) == 0;
        return count;
    };
    // Just inside the wall at z = 3, at a height of 1.
    TapInScene({0.8f, 1, 2.95f});
    user.Tap("Ladrillo");
    application.Frames(2);
    EXPECT_EQ(bricks(), 1);
    user.Tap("Aplicar a toda la habitación");
    user.Tap("Ladrillo");
    application.Frames(2);
    EXPECT_EQ(bricks(), 4);
    JobManager::Instance()->UndoJob();
    application.Frames(2);
    // One undo takes back the whole room's change and leaves the single wall from before, so the
    // four walls were one job.
    EXPECT_EQ(bricks(), 1);
}

TEST_F(MaterialsPanel, ATappedWallsRoomGetsTheChosenMouldings) {
    // The true stands for the front face, the side that is counted on each wall.
    const WallMoldings::Place cornice{MoldingKind::CeilingCornice, true},
        baseboard{MoldingKind::Baseboard, true};
    const auto count = [&](WallMoldings::Place place, MoldingsId id) {
        int found = 0;
        for (const auto& wall : room.GetLocationBehaviour()->GetWallList())
            found += wall->GetWallMoldings()->GetMoldingData(place).moldingId == id;
        return found;
    };
    TapInScene({0.8f, 1, 2.95f});
    user.Choose("Cornisa", "Cornisa clásica");
    application.Frames(2);
    // All four walls change although nobody asked for the whole room: mouldings start with that
    // setting.
    EXPECT_EQ(count(cornice, MoldingsId::ceilingCorniceClassic), 4);
    user.Choose("Rodapié", "Sin rodapié");
    application.Frames(2);
    EXPECT_EQ(count(baseboard, MoldingsId::none), 4);
    // One undo for each of the two choices, which leads back to the mouldings that the room began
    // with.
    for (int i = 0; i < 2; ++i) {
        JobManager::Instance()->UndoJob();
        application.Frames(2);
    }
    EXPECT_EQ(count(baseboard, MoldingsId::baseboardBisel), 4);
    EXPECT_EQ(count(cornice, MoldingsId::none), 4);
    // Had opening or updating the panel counted as a choice, a job would be left over here.
    EXPECT_TRUE(JobManager::Instance()->GetUndoActions().empty()) << "showing what is there is no edit";
}

}  // namespace
}  // namespace app::test
