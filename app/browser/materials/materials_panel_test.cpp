// How people give the floor or the wall that they tap another material.
#include <gtest/gtest.h>

#include "app/catalogue/assets/material_builder.h"
#include "app/catalogue/test_catalogue.h"
#include "app/commands/job_manager.h"
#include "app/commands/location_removal_job_command.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/utils.h"
#include "app/editing/painting/paint_options.h"
#include "app/editing/painting/wall_floor_material_controller.h"
#include "app/home/moldings/wall_moldings.h"
#include "app/home/records/molding_data.h"
#include "app/home/rooms/test_rooms.h"
#include "app/home/shell/wall_entity.h"
#include "app/interface.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/test_view.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/object/scene.h"
#include "engine/ui/label.h"

namespace app::test {
namespace {

using engine::Vector3;

// A room of 4 by 3 with the whole interface, looked at from above and outside. Tests tap points of
// the room and controls by their visible names, and then check what floor and walls wear and how
// many steps can be undone.
class MaterialsPanel : public testing::Test, public TestView {
protected:
    MaterialsPanel() {
        MakeInterface();
        manager.SetMode(manager.orbitController.get(), false, false);
        const Vector3 from{2, 6, -6};
        // Looks at the middle of the room, x 2 and z 1.5, from in front of it, so that both the
        // floor and the far wall can be tapped.
        manager.PlaceCamera({from, engine::Quaternion::LookRotation(Vector3{2, 1, 1.5f} - from)});
        manager.orbitController->CheckMaterialTransparency();
        application.Frames();
    }
    void TapInScene(Vector3 point) {
        // The point is given in the room and projected to the screen, so tests don't depend on the
        // size of the window.
        const Vector3 place = camera.WorldToScreen(point);
        user.TapAt({place.x, place.y});
        application.Seconds(0.8);
    }
    void Tap(const char* name) {
        user.Tap(name);
        application.Seconds(0.2);
    }
    void Undo() {
        JobManager::Instance()->UndoJob();
        application.Frames(2);
    }
    // Shows whether a tap was recorded as a change, which the look of the walls alone can't tell.
    static size_t Steps() { return JobManager::Instance()->GetUndoActions().size(); }

    std::string Floor() const { return room.GetLocationBehaviour()->GetFloorMaterial()->name; }
    template <class Condition>
    int WallsWith(Condition condition) const {
        int count = 0;
        // The condition's bool is added as 0 or 1.
        for (const auto& wall : room.GetLocationBehaviour()->GetWallList()) count += condition(*wall);
        return count;
    }
    // Counts walls by material and tint together. White is the default, for materials that aren't
    // coloured like paints.
    int WallsOf(const std::string& material, const std::string& color = "FFFFFF") const {
        return WallsWith([&](const WallEntity& wall) {
            const auto& worn = *wall.m_frontRenderer->SharedMaterial();
            return Utils::GetMaterialNameId(worn) == material && worn.GetColor().ToHex() == color;
        });
    }
    const MoldingData& Baseboard(const WallEntity& wall) const {
        return wall.GetWallMoldings()->GetMoldingData({MoldingKind::Baseboard, true});
    }
    // The room reaches from 0 to 4 in x and from 0 to 3 in z, so WALL lies just inside the far
    // wall.
    static constexpr Vector3 FLOOR{1, 0, 1}, WALL{0.8f, 1, 2.95f};

    void FillCatalogue() {
        // Without an answer the built-in settings count.
        ConfigurationInstaller::Instance().DownloadingAppSettings(
            [](const std::string&, const auto& onAnswer) { onAnswer(""); }, [] {});
        ReadMaterials("Roble");
        const std::string usual = "pared-blanco-roto";
        // Looked up in the catalogue that was just read, so this has to follow ReadMaterials.
        server.materials[usual] = DataProvider::Instance().FindMaterialConstructiveJson(usual);
    }
    // Can be called again to renew the catalogue; the ids stay and only the oak's name differs,
    // which shows whether a list has taken up the new records.
    static void ReadMaterials(const std::string& oak) {
        DataProvider::Instance().DeserializeConstructiveMaterialsJson(
            TestList("materialsInfo")
                .Add("pared-blanco-roto", {"pared", "liso"}, R"("name": "Blanco roto", "low": {})")
                .Add("oak", {"suelo", "madera"}, R"("name": ")" + oak + R"(", "low": {})")
                .Add("tile", {"suelo", "ceramica"}, R"("name": "Gres", "low": {})")
                .Add("brick", {"pared", "ladrillo"}, R"("name": "Ladrillo visto", "low": {})")
                .Add("walnut", {"rodapie", "madera"}, R"("name": "Nogal", "low": {})")
                .Add("white", {"rodapie", "lacado"}, R"("name": "Blanco lacado", "low": {})")
                .Add("pintura-mate", {"pintura"},
                     R"("name": "Pintura plástica", "low": {"colors": [{"color": "#A9B8A5", "name": "Salvia"},
                                                                      {"color": "#B0674A", "name": "Teja"}]})")
                .Json());
    }

    TestServer server;
    // The comma operator fills the catalogue before the room is built. FillCatalogue uses the
    // server, so server has to be declared above room; the constructor's body runs after both.
    Location& room = (FillCatalogue(), Home::Rectangle(0, 0, 4, 3));
};

TEST_F(MaterialsPanel, ATappedFloorGetsTheMaterialOfATappedTile) {
    const std::string before = Floor();
    TapInScene(FLOOR);
    EXPECT_FALSE(user.CanUse("Ladrillo")) << "it is for walls";
    Tap("Madera");
    // The stoneware is for floors too, but of another family than wood.
    EXPECT_FALSE(user.CanUse("Gres"));
    Tap("Roble");
    EXPECT_EQ(Floor(), "oak");
    Tap("Categorías");
    user.Type("Buscar materiales", "gres");
    user.PressKey("Enter");
    Tap("Gres");
    EXPECT_EQ(Floor(), "tile");
    // Each choice was a step of its own: the first undo brings back oak, the second what was there
    // before.
    Undo();
    Undo();
    EXPECT_EQ(Floor(), before);
}

TEST_F(MaterialsPanel, WhatIsLookedAtStaysWhenTheCatalogueComesAnew) {
    TapInScene(FLOOR);
    Tap("Madera");
    // The catalogue is read again while the wood category is open. The list has to run its filter
    // once more: it shows the new name, yet still no tiles.
    ReadMaterials("Roble claro");
    application.Frames(2);
    EXPECT_TRUE(user.CanUse("Roble claro"));
    EXPECT_FALSE(user.CanUse("Gres"));
}

TEST_F(MaterialsPanel, StaysWhereItIsWhilePeopleCompareByUndoing) {
    const std::string before = Floor();
    TapInScene(FLOOR);
    Tap("Madera");
    Tap("Roble");
    EditionManager::Instance()->Undo();
    application.Seconds(0.8);
    EXPECT_EQ(Floor(), before);
    // The tile is tapped without opening anything again, which works only if the panel and its
    // category outlasted the undoing.
    Tap("Roble");
    EXPECT_EQ(Floor(), "oak");
}

TEST_F(MaterialsPanel, ATappedWallOrTheWholeRoomGetsTheMaterialOfATappedTile) {
    TapInScene(WALL);
    Tap("Ladrillo");
    Tap("Ladrillo visto");
    EXPECT_EQ(WallsOf("brick"), 1);
    // Switching alone changes no wall; the next choice of a material is the one that counts for
    // the room.
    Tap("Aplicar a toda la habitación");
    Tap("Ladrillo visto");
    EXPECT_EQ(WallsOf("brick"), 4);
    // All the walls were changed in one step, so one undo leaves just the wall that had been given
    // brick before.
    Undo();
    EXPECT_EQ(WallsOf("brick"), 1);
}

TEST_F(MaterialsPanel, TheWholeRoomIsMeantUntilSomethingElseIsTapped) {
    const auto tapBrick = [&] {
        Tap("Ladrillo");
        Tap("Ladrillo visto");
    };
    TapInScene(WALL);
    Tap("Aplicar a toda la habitación");
    // Going into another panel and back must not reset the switch.
    Tap("Pintura");
    Tap("Volver");
    tapBrick();
    EXPECT_EQ(WallsOf("brick"), 4);
    // Takes the brick off all four walls, so that the count at the end shows the last choice
    // alone.
    Undo();
    // The floor is tapped in between so that the wall counts as a new target, which sets the
    // switch back to a single wall.
    TapInScene(FLOOR);
    TapInScene(WALL);
    tapBrick();
    EXPECT_EQ(WallsOf("brick"), 1);
}

TEST_F(MaterialsPanel, PaintsAndMouldingsSayTheWayBackToTheirWall) {
    // Finds the label with the whole path and raises its link event directly, as a tap on one part
    // would. The crumb is the part's index: in "Pared / Rodapié / Pintura plástica", 0 is the wall
    // and 1 the baseboard.
    const auto follow = [&](const std::string& way, const char* crumb) {
        const auto lines = engine::Scene::FindAll<engine::Label>();
        const auto line =
            std::find_if(lines.begin(), lines.end(), [&](const auto* one) { return one->Text() == way; });
        // Leaves only this lambda when it fails, so the test itself goes on.
        ASSERT_NE(line, lines.end()) << way;
        (*line)->onLink.Raise(crumb);
        application.Seconds(0.2);
    };
    TapInScene(WALL);
    Tap("Pintura");
    follow("Pared / Pintura plástica", "0");
    Tap("Rodapié");
    Tap("Pintura");
    follow("Pared / Rodapié / Pintura plástica", "1");
    // A shape of baseboard is on offer, so the path led to the baseboard's panel and not on to the
    // wall's.
    EXPECT_TRUE(user.CanUse("Biselado"));
    Tap("Pintura");
    follow("Pared / Rodapié / Pintura plástica", "0");
    Tap("Ladrillo");
    Tap("Ladrillo visto");
    // The wall is still the target after the detours through paint and baseboard.
    EXPECT_EQ(WallsOf("brick"), 1);
}

TEST_F(MaterialsPanel, ClosesWithWhatItIsAbout) {
    JobManager& history = *JobManager::Instance();
    const auto go = [&] {
        // Removing the room takes away whatever the open panel is about.
        history.AddJob(std::make_shared<LocationRemovalJobCommand>(room));
        application.Seconds(1);
    };
    const struct {
        Vector3 tapped;
        const char* inside;  // the panel that is opened from the first one
    } cases[] = {{FLOOR, nullptr}, {WALL, nullptr}, {WALL, "Pintura"}, {WALL, "Rodapié"}};
    for (const auto& [tapped, inside] : cases) {
        TapInScene(tapped);
        if (inside) Tap(inside);
        // For the first two cases inside is null, which GoogleTest prints as (null).
        EXPECT_TRUE(user.CanUse("Cerrar")) << inside;
        go();
        EXPECT_FALSE(user.CanUse("Cerrar")) << inside;
        // Brings the room back, as the next case taps it again.
        Undo();
    }
}

TEST_F(MaterialsPanel, CleaningIsOfferedWhileThereIsSomethingToCleanAndCanBeUndone) {
    TapInScene(WALL);
    // The wall wears its usual material, so there is nothing to clean.
    EXPECT_FALSE(user.CanUse("Limpiar"));
    Tap("Ladrillo");
    Tap("Ladrillo visto");
    Tap("Limpiar");
    EXPECT_EQ(WallsOf("brick"), 0);
    EXPECT_FALSE(user.CanUse("Limpiar"));
    // Cleaning is a step of its own: this undo returns the brick, and the next one takes back the
    // choice of brick.
    Undo();
    EXPECT_EQ(WallsOf("brick"), 1);
    EXPECT_TRUE(user.CanUse("Limpiar"));
    Undo();
    EXPECT_FALSE(user.CanUse("Limpiar"));
}

TEST_F(MaterialsPanel, APaintsFinishChangesAtOnceWhereItIsAndElseWaitsForAColour) {
    const auto roughness = [&] {
        return room.GetLocationBehaviour()->GetWallList()[0]->m_frontRenderer->SharedMaterial()->GetNumber(
            "_Glossiness");
    };
    TapInScene(WALL);
    Tap("Aplicar a toda la habitación");
    Tap("Pintura");
    Tap("Brillo");
    // The walls have no paint yet, so the finish is only remembered until a colour is chosen.
    EXPECT_EQ(Steps(), 0u);
    Tap("Salvia");
    EXPECT_EQ(WallsOf("pintura-mate", "A9B8A5"), 4) << "the switch is as it was in the panel before";
    EXPECT_EQ(Steps(), 1u);
    // Roughness with the glossy finish, which was chosen before the colour and has been applied
    // along with it.
    const float gloss = roughness();
    Tap("Mate");
    EXPECT_EQ(WallsOf("pintura-mate", "A9B8A5"), 4);
    // The number read here grows with roughness, so the matt finish has the larger one.
    EXPECT_GT(roughness(), gloss);
    Tap("Mate");
    Tap("Salvia");
    // One step for the colour and one for the matt finish; choosing again what the walls already
    // have adds none.
    EXPECT_EQ(Steps(), 2u) << "nothing has changed";
    Undo();
    EXPECT_EQ(roughness(), gloss);
    // Neither of the two colours matches, so the list is empty and says so.
    user.Type("Buscar color", "azul");
    application.Frames(2);
    EXPECT_TRUE(user.Sees("No hay materiales que mostrar."));
    // Finds "Teja" although case and accent differ.
    user.Type("Buscar color", "téj");
    application.Frames(2);
    EXPECT_FALSE(user.CanUse("Salvia"));
    Tap("Teja");
    EXPECT_EQ(WallsOf("pintura-mate", "B0674A"), 4);
    // The undo above brought back gloss, so the new colour must come with gloss and not with the
    // matt finish that was tapped last.
    EXPECT_EQ(roughness(), gloss) << "the panel has followed the undoing";
    Tap("Volver");
    EXPECT_TRUE(user.CanUse("Ladrillo"));
    const size_t steps = Steps();
    Tap("Pintura");
    // Opening the panel sets its controls to the wall's paint, and that must not be taken for a
    // choice.
    EXPECT_EQ(Steps(), steps) << "looking at it changes nothing";
    EXPECT_EQ(roughness(), gloss);
}

TEST_F(MaterialsPanel, AnotherFinishLeavesThePaintItsGrain) {
    const auto& paint = DataProvider::Instance().allPaintMaterialsData->materialsInfo.front();
    // Gives the paint a picture at each quality, so the result doesn't depend on which one is in
    // use.
    paint->low->albedo.android.etc2 = {.low = "grain", .medium = "grain", .high = "grain"};
    TapInScene(WALL);
    const auto controller = WallFloorMaterialController::Instance();
    // The first of the two steps expected below; the finish is the second. The finish is applied
    // by way of the panel, which has to carry hasAlbedo over from the current paint.
    controller->SetPaintMaterial({.materialJson = paint, .roughness = 0.9f, .hasAlbedo = true});
    Tap("Pintura");
    Tap("Brillo");
    EXPECT_EQ(Steps(), 2u);
    EXPECT_TRUE(HasPicture(*controller->GetCurrentMaterialTarget()));
}

TEST_F(MaterialsPanel, ATappedWallBecomesALowOneAndTheHighOneAgain) {
    // Counts the walls lower than 2, which the wall of 1 m is and the room's usual walls are not.
    const auto low = [&] { return WallsWith([](const WallEntity& wall) { return wall.height < 2; }); };
    TapInScene(WALL);
    EXPECT_TRUE(user.CanUse("Cornisa"));
    Tap("Muro de 1 m");
    EXPECT_EQ(low(), 1);
    // A cornice is offered for high walls only.
    EXPECT_FALSE(user.CanUse("Cornisa"));
    Undo();
    EXPECT_EQ(low(), 0);
    EXPECT_TRUE(user.CanUse("Cornisa")) << "the panel has followed the undoing";
}

TEST_F(MaterialsPanel, ATappedWallsRoomGetsTheChosenMouldings) {
    // An automatic material follows the floor, so its id isn't compared and the tests pass an
    // empty one.
    const auto baseboards = [&](MoldingsId id, const char* material, bool isAutomatic) {
        return WallsWith([&](const WallEntity& wall) {
            const MoldingData& one = Baseboard(wall);
            return one.moldingId == id && one.automaticMaterial == isAutomatic &&
                   (isAutomatic || one.material->materialId == material);
        });
    };
    TapInScene(WALL);
    Tap("Rodapié");
    Tap("Clásico");
    // All four walls change although the switch wasn't touched: for mouldings it starts out
    // meaning the whole room.
    EXPECT_EQ(baseboards(MoldingsId::baseboardClassic, "", true), 4);
    Tap("Nogal");
    EXPECT_EQ(baseboards(MoldingsId::baseboardClassic, "walnut", false), 4);
    Tap("Según el suelo");
    EXPECT_EQ(baseboards(MoldingsId::baseboardClassic, "", true), 4);
    // Switches the automatic choice off again, and the walnut chosen before it returns.
    Tap("Según el suelo");
    Tap("Ninguno");
    EXPECT_EQ(baseboards(MoldingsId::none, "walnut", false), 4);
    // Five taps but four steps: the second tap on "Según el suelo" isn't recorded by itself, and
    // its effect is seen together with "Ninguno".
    EXPECT_EQ(Steps(), 4u);
    Tap("Nogal");
    EXPECT_EQ(baseboards(MoldingsId::baseboardBisel, "walnut", false), 4) << "it had that before, too";
    // Three undos take back the last walnut, "Ninguno" and the automatic material, which leads to
    // the classic shape in walnut. Two more take back that walnut and the classic shape.
    Undo();
    Undo();
    Undo();
    EXPECT_EQ(baseboards(MoldingsId::baseboardClassic, "walnut", false), 4);
    Undo();
    Undo();
    EXPECT_EQ(baseboards(MoldingsId::baseboardBisel, "", true), 4);

    Tap("Volver");
    Tap("Cornisa");
    // The switch was on, so this tap limits the cornice to the tapped wall, and just one wall gets
    // it.
    Tap("Aplicar a toda la habitación");
    Tap("Curva");
    EXPECT_EQ(WallsWith([](const WallEntity& wall) {
                  return wall.GetWallMoldings()->GetMolding({MoldingKind::CeilingCornice, true}) != nullptr;
              }),
              1);
}

TEST_F(MaterialsPanel, BaseboardsAreFoundByFamilyAndByName) {
    TapInScene(WALL);
    Tap("Rodapié");
    EXPECT_TRUE(user.CanUse("Blanco lacado"));
    Tap("Madera");
    EXPECT_FALSE(user.CanUse("Blanco lacado"));
    EXPECT_TRUE(user.CanUse("Nogal"));
    const auto search = [&](const char* text) {
        user.Type("Buscar materiales", text);
        application.Frames(2);
    };
    search("l");  // "lacado" begins with it, "Nogal" doesn't
    // A single letter doesn't narrow the list, or "Nogal" would be gone. The family chosen before
    // is dropped as well, since the lacquered one is back.
    EXPECT_TRUE(user.CanUse("Nogal") && user.CanUse("Blanco lacado"));
    search("lac");
    EXPECT_FALSE(user.CanUse("Nogal"));
    search("");
    // An empty search shows everything again.
    EXPECT_TRUE(user.CanUse("Nogal") && user.CanUse("Blanco lacado"));
    search("nog");
    // Choosing a family ends the search: its text goes, and the family alone decides what is
    // listed.
    Tap("Lacado");
    EXPECT_FALSE(user.CanUse("Nogal"));
    EXPECT_FALSE(user.Sees("nog")) << "what was searched for";
    Tap("Blanco lacado");
    // The choice found this way reaches all four walls, like one from the full list.
    EXPECT_EQ(
        WallsWith([&](const WallEntity& wall) { return Baseboard(wall).material->materialId == "white"; }),
        4);
}

TEST_F(MaterialsPanel, PaintsAreOfferedWhateverTheCatalogueCallsThem) {
    // Replaces the catalogue with a single record that differs only in its category word; id, name
    // and colours stay the same.
    const auto paints = [](const char* word) {
        DataProvider::Instance().DeserializeConstructiveMaterialsJson(
            TestList("materialsInfo")
                .Add("esmalte-7", {word},
                     R"("name": "Esmalte", "low": {"colors": [{"color": "#B0674A", "name": "Teja"}]})")
                .Json());
    };
    paints("pintura");
    TapInScene(FLOOR);
    Tap("Pintura");
    EXPECT_TRUE(user.CanUse("Teja"));
    // The same record with its colours, now filed under floors. It no longer counts as a paint, so
    // it is the category word that decides.
    paints("suelo");
    // Tapped anew so that the panel is built from the changed catalogue.
    TapInScene(FLOOR);
    EXPECT_FALSE(user.CanUse("Pintura")) << "there is none";
}

}  // namespace
}  // namespace app::test
