// Other materials for floors and walls: taken back and done again, also when they come late.
#include "app/commands/location_removal_job_command.h"
#include "app/commands/material_wall_location_job_command.h"
#include "app/commands/test_edits.h"
#include "app/commands/wall_molding_job_commands.h"
#include "app/editing/painting/wall_floor_material_controller.h"
#include "app/home/shell/floor_entity.h"
#include "engine/voice.h"

namespace app::test {
namespace {

class MaterialCommandsTest : public EditsTest {
protected:
    // One whose texture arrives when the server releases it.
    std::shared_ptr<MaterialJson> AddSlowMaterial(const std::string& id) {
        const auto material = AddMaterial(id);
        const std::string file = id + "-picture";
        const TextureQuality files{file, file, file};
        const TextureCompression all{files, files, files, files};
        material->low->albedo = {all, all, all};
        server.held.insert(file);
        return material;
    }
    static engine::Shared<engine::Material> Make(const char* name) {
        auto material = engine::Shared<engine::Material>::Make();
        material->name = name;
        return material;
    }
    static std::string NameOf(const PaintedSurface& surface) { return surface.GetMaterial()->name; }

    MaterialCommandsTest() {
        const auto plain = Make("plain");
        for (const auto& kind :
             {PaintedSurface::FloorOf(room), Front(room), Front(neighbour), Front(inside)}) {
            for (const PaintedSurface& one : kind.AllAlike()) one.SetMaterial(plain);
        }
        PaintedSurface::FaceOf(WallOf(inside, 2), false).SetMaterial(plain);
    }
    static PaintedSurface Front(Location& location) {
        return PaintedSurface::FaceOf(WallOf(location, 1), true);
    }

    WallFloorMaterialController& controller = *WallFloorMaterialController::Instance();
};

TEST_F(MaterialCommandsTest, EachSurfaceGetsItsMaterialBack) {
    const std::pair<const char*, PaintedSurface> surfaces[] = {
        {"floor", PaintedSurface::FloorOf(neighbour)},
        {"floor inside another", PaintedSurface::FloorOf(inside)},
        {"front", Front(room)},
        {"back", PaintedSurface::FaceOf(WallOf(inside, 2), false)}};
    const auto red = Make("red");
    const std::string before = Record();
    for (const auto& [name, surface] : surfaces) {
        SCOPED_TRACE(name);
        const auto original = surface.GetMaterial();
        Do(std::make_shared<MaterialWallLocationJobCommand>(surface, red));
        const std::string after = Record();
        EXPECT_NE(after, before);
        for (int i = 0; i < 2; ++i) {
            Undo();
            EXPECT_EQ(surface.GetMaterial(), original);
            EXPECT_EQ(Record(), before);
            Redo();
            EXPECT_EQ(surface.GetMaterial(), red);
            EXPECT_EQ(Record(), after);
        }
        Undo();
    }
}

TEST_F(MaterialCommandsTest, EditsAreToldToWhoeverCantSeeThem) {
    std::vector<std::string> told;
    const auto before =
        std::exchange(engine::Voice::say, [&](const std::string& text) { told.push_back(text); });
    Do(std::make_shared<LocationRemovalJobCommand>(neighbour));
    Undo();
    Redo();
    engine::Voice::say = before;
    const std::string removed = "Habitación quitada";
    EXPECT_EQ(told, (std::vector{removed, "Deshecho: " + removed, "Rehecho: " + removed}));
}

TEST_F(MaterialCommandsTest, MouldingsComeBackAsTheyWere) {
    WallEntity& wall = WallOf(room, 1);
    const WallMoldings::Place baseboard{MoldingKind::Baseboard, true},
        cornice{MoldingKind::CeilingCornice, true};
    const std::pair<const char*, JobCommand> edits[] = {
        {"profile",
         std::make_shared<WallMoldingMoldingIdJobCommand>(wall, baseboard, MoldingsId::baseboardClassic)},
        {"new cornice",
         std::make_shared<WallMoldingMoldingIdJobCommand>(wall, cornice, MoldingsId::ceilingCorniceClassic)},
        {"material", std::make_shared<WallMoldingMaterialJobCommand>(wall, baseboard, Make("red"))},
        {"material of a new cornice",
         std::make_shared<WallMoldingMaterialJobCommand>(wall, cornice, Make("red"))},
        {"the ceiling's material", std::make_shared<WallMoldingAutomaticMaterialJobCommand>(wall, cornice)},
        {"none", std::make_shared<WallMoldingRemoveJobCommand>(wall, baseboard)},
    };
    const std::string before = Record();
    for (const auto& [name, edit] : edits) {
        SCOPED_TRACE(name);
        Do(edit);
        const std::string after = Record();
        EXPECT_NE(after, before);
        Undo();
        EXPECT_EQ(Record(), before);
        Redo();
        EXPECT_EQ(Record(), after);
        Undo();
    }
}

// Else it would never be seen again.
TEST_F(MaterialCommandsTest, AMaterialWhosePictureIsMissingForNowIsStoredWithIt) {
    const auto oak = AddSlowMaterial("oak");
    server.held.clear();
    for (const PaintedSurface& surface : {PaintedSurface::FloorOf(room), Front(room)}) {
        controller.SetTarget(surface, false);
        controller.SetMaterial(oak);
        home.application.Frames(3);
        EXPECT_FALSE(surface.GetMaterial()->GetTexture());
    }
    const auto record = std::static_pointer_cast<LocationData>(room.GetData(false));
    EXPECT_TRUE(record->FloorData->_floorMaterial->hasAlbedo);
    EXPECT_TRUE(record->WallData.at(1)->frontMaterial->hasAlbedo);
}

TEST_F(MaterialCommandsTest, ABaseboardThatComesBackKeepsTheFloorsMaterialOfThatMoment) {
    WallEntity& wall = WallOf(room, 1);
    const WallMoldings::Place place{MoldingKind::Baseboard, true};
    const PaintedSurface floor = PaintedSurface::FloorOf(room),
                         baseboard = PaintedSurface::MoldingOf(wall, place);
    for (const char* name : {"red", "oak"}) AddMaterial(name);
    baseboard.SetMaterial(Make("red"));
    floor.SetMaterial(Make("oak"));
    Do(std::make_shared<WallMoldingRemoveJobCommand>(wall, place));
    Do(std::make_shared<WallMoldingMoldingIdJobCommand>(wall, place, MoldingsId::baseboardCurve));
    EXPECT_EQ(NameOf(baseboard), "oak");
    floor.SetMaterial(Make("tile"));  // all mouldings are looked after then
    home.application.Frames(3);
    EXPECT_EQ(NameOf(baseboard), "oak");
}

TEST_F(MaterialCommandsTest, AllWallsOfARoomOrAllFloorsAreOneStep) {
    for (const auto& surface : {PaintedSurface::FloorOf(room), Front(neighbour)}) {
        const std::string before = Record();
        controller.SetTarget(surface, true);
        controller.SetMaterial(AddMaterial("brick"));
        home.application.Frames(3);
        for (const PaintedSurface& one : surface.AllAlike()) EXPECT_EQ(NameOf(one), "brick");
        EXPECT_NE(NameOf(Front(room)), "brick") << "another room's wall";
        Undo();
        EXPECT_EQ(Record(), before);
    }
}

TEST_F(MaterialCommandsTest, TheLastChoiceCountsThoughAnEarlierOneArrivesLater) {
    const PaintedSurface floor = PaintedSurface::FloorOf(room);
    controller.SetTarget(floor, false);
    controller.SetMaterial(AddSlowMaterial("slow"));
    EXPECT_NE(NameOf(floor), "slow");
    controller.SetMaterial(AddMaterial("quick"));
    server.Release("slow-picture");
    home.application.Frames(3);
    EXPECT_EQ(NameOf(floor), "quick");
    EXPECT_EQ(JobManager::Instance()->GetUndoActions().size(), 1u);
}

TEST_F(MaterialCommandsTest, WallsPaintedSinceKeepTheirPaintWhenTheRoomsMaterialArrives) {
    controller.SetTarget(Front(neighbour), true);
    controller.SetMaterial(AddSlowMaterial("slow"));
    controller.SetTarget(Front(neighbour), false);  // the panel was opened again
    controller.SetMaterial(AddMaterial("quick"));
    server.Release("slow-picture");
    home.application.Frames(3);
    int slow = 0;
    for (const PaintedSurface& one : Front(neighbour).AllAlike()) slow += NameOf(one) == "slow";
    EXPECT_EQ(slow, 3);
    EXPECT_EQ(NameOf(Front(neighbour)), "quick");
}

TEST_F(MaterialCommandsTest, AMaterialThatArrivesAfterAnUndoLeavesWhatCanBeRedone) {
    const PaintedSurface floor = PaintedSurface::FloorOf(room);
    controller.SetTarget(floor, false);
    controller.SetMaterial(AddMaterial("quick"));
    home.application.Frames(3);
    controller.SetMaterial(AddSlowMaterial("slow"));
    Undo();
    server.Release("slow-picture");
    home.application.Frames(3);
    EXPECT_EQ(NameOf(floor), "plain");
    Redo();
    EXPECT_EQ(NameOf(floor), "quick");
}

TEST_F(MaterialCommandsTest, WhatAHomeWasOpenedWithDoesNotReplaceAChoiceMadeBeforeItArrives) {
    AddSlowMaterial("slow");
    WallEntity& wall = WallOf(room, 1);
    const auto stored = std::static_pointer_cast<WallData>(wall.GetData(true));
    stored->frontMaterial = MaterialData::MakeChosen("slow");
    wall.SetData(stored);
    const auto floor = std::make_shared<FloorData>();
    floor->_floorMaterial = MaterialData::MakeChosen("slow");
    room.GetFloor().SetData(floor);
    home.application.Frames(3);
    for (const PaintedSurface& surface : {Front(room), PaintedSurface::FloorOf(room)}) {
        controller.SetTarget(surface, false);
        controller.SetMaterial(AddMaterial("quick"));
        home.application.Frames(3);
    }
    server.Release("slow-picture");
    home.application.Frames(3);
    EXPECT_EQ(NameOf(Front(room)), "quick");
    EXPECT_EQ(NameOf(PaintedSurface::FloorOf(room)), "quick");
}

TEST_F(MaterialCommandsTest, WhatAHomeWasOpenedWithComesBackThoughItHadNotArrivedWhenItWasReplaced) {
    AddSlowMaterial("slow");
    const auto record =
        LocationDataBuilder::CreateLocationData({{0, 0, 20}, {0, 0, 24}, {4, 0, 24}, {4, 0, 20}});
    record->FloorData->_floorMaterial = record->WallData[1]->frontMaterial =
        record->WallData[2]->backMaterial = MaterialData::MakeChosen("slow");
    Location& opened = LocationDataBuilder::BuildLocation(*record);
    home.application.Frames(3);
    const std::array surfaces{PaintedSurface::FloorOf(opened), Front(opened),
                              PaintedSurface::FaceOf(WallOf(opened, 2), false)};
    const std::string before = Record();
    for (const PaintedSurface& surface : surfaces)
        Do(std::make_shared<MaterialWallLocationJobCommand>(surface, Make("red")));
    for (size_t i = 0; i < surfaces.size(); ++i) Undo();
    EXPECT_EQ(Record(), before);
    server.Release("slow-picture");
    home.application.Frames(3);
    for (const PaintedSurface& surface : surfaces) EXPECT_EQ(NameOf(surface), "slow");
}

TEST_F(MaterialCommandsTest, AMaterialThatArrivesAfterItsRoomHasGoneIsNoEdit) {
    controller.SetTarget(PaintedSurface::FloorOf(neighbour), false);
    controller.SetMaterial(AddSlowMaterial("slow"));
    Do(std::make_shared<LocationRemovalJobCommand>(neighbour));
    server.Release("slow-picture");
    home.application.Frames(3);
    Undo();
    EXPECT_NE(NameOf(PaintedSurface::FloorOf(neighbour)), "slow");
    EXPECT_TRUE(JobManager::Instance()->GetUndoActions().empty());
}

}  // namespace
}  // namespace app::test
