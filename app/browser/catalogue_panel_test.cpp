// How people find products in the catalogue, and how they take one into the room.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/browser/asset_tile.h"
#include "app/browser/catalogue_jump.h"
#include "app/catalogue/test_catalogue.h"
#include "app/commands/job_manager.h"
#include "app/commands/objects/object_3d_installation_job_command.h"
#include "app/core/settings/configuration_installer.h"
#include "app/editing/edition_manager.h"
#include "app/editing/picking/picker_mode.h"
#include "app/editing/place_object_mode.h"
#include "app/editing/place_wall_object_mode.h"
#include "app/home/objects/object_3d_entity.h"
#include "app/home/objects/object_3d_entity_builder.h"
#include "app/home/objects/vexa_cube_entity.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/rooms/test_rooms.h"
#include "app/interface.h"
#include "app/ui/events/browser_events.h"
#include "app/ui/events/panel_events.h"
#include "app/view/cameras/fps_camera_controller.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/test_view.h"
#include "engine/ui/interface.h"

namespace app {
namespace {

using engine::Vector2;

// Sends pictures only when it is told to.
class SlowServer : public TestServer {
public:
    // Keeps each question with its product in the order asked. Nothing is answered until a test
    // calls one of the functions below.
    void GetImageById(const std::string&, const std::string& productId, const std::string&,
                      TextureReady onPicture) override {
        waiting.emplace_back(productId, std::move(onPicture));
    }
    void SendPictures() {
        // The texture sent is also kept under the product's id, so a test can tell whether a tile
        // shows exactly its own picture.
        Answer([this](const std::string& id) {
            return pictures[id] = engine::Texture::FromColor(engine::Color::Black());
        });
    }
    void LoseConnection() {
        // A null picture stands for the lost connection, unlike the NoPicture() that SendOne
        // answers with.
        Answer([](const std::string&) { return nullptr; });
    }
    // Answers the first question and tells for which product the next one is.
    std::string SendOne() {
        // Needs a waiting question, and another must be there once it is answered, because the
        // newest one is read at the end.
        const auto [id, answer] = waiting.front();
        waiting.erase(waiting.begin());
        answer(NoPicture());
        return waiting.back().first;
    }

private:
    // Each answer may bring the next question.
    template <class Picture>
    void Answer(Picture pictureOf) {
        while (!waiting.empty()) {
            // Copied and taken out before the answer is given, since that may add a question and
            // so move the others in the vector.
            const auto [id, answer] = waiting.front();
            waiting.erase(waiting.begin());
            answer(pictureOf(id));
        }
    }

    std::vector<std::pair<std::string, TextureReady>> waiting;
};

// Shows the real interface over a small catalogue without a cloud: 40 sofas, a chair in two
// versions and a bed, and as elements a door and a window in two versions. The robot uses the
// panel as people would, and tests mostly check what can be seen or tapped. Pictures come only
// when the server is told to send them.
class CataloguePanel : public testing::Test, public TestView {
protected:
    CataloguePanel() {
        StopMetrics();
        DataProvider::Instance().DeserializeBrandSettingsJson(
            R"({"brands": [{"brandID": "ORV", "brandName": "Orvanta"}, {"brandID": "LINDE", "brandName": "Linde"}]})");
        DataProvider::Instance().DeserializeObjectsJson(Furniture("Sofá"));
        TestList elements("objects");
        elements.Add("door", {"puerta"}, R"("name": "Puerta lisa", "low": {"mainVariant": true})");
        elements.Add("window", {"ventana", "Ventana escalable"},
                     R"("name": "Ventana a medida", "low": {"model3D_id": "window", "mainVariant": true})");
        // The same model3D_id makes this another version of the window above. It isn't the main
        // one, so the lists offer only the other.
        elements.Add("window-black", {"ventana", "Ventana escalable"},
                     R"("name": "Ventana negra", "low": {"model3D_id": "window"})");
        DataProvider::Instance().DeserializeConstructiveObjectsJson(elements.Json());
        // The menu as it comes from the server: whatever its texts lack exists in the records.
        auto& configuration = ConfigurationInstaller::Instance();
        const std::string menu = engine::WriteJson(*configuration.GetDefaultSystemData());
        configuration.SetSystemData(
            std::make_shared<SystemData>(engine::ReadFlatJson<SystemData>(menu).value));
        // Comes last, so that the interface finds the brands, the products and the menu in place.
        MakeInterface();
    }

    // The parameter begins the names of the 40 sofas, while their ids stay the same. So a test can
    // let the same catalogue come again with other names.
    static std::string Furniture(const std::string& sofa) {
        TestList furniture("objects");
        for (int i = 0; i < 40; ++i) {
            const std::string number = std::to_string(i);
            furniture.Add("sofa-" + number, {"objeto", "sofas", "asientos"},
                          R"("name": ")" + sofa + " " + number + R"(", "thumbnail": "picture-)" + number +
                              R"(", "brand": "ORV", "low": {"mainVariant": true})");
        }
        // The two chairs share a model3D_id, and only the blue one is the main version. Neither
        // names a brand, unlike the sofas and the bed.
        furniture.Add("silla-azul", {"objeto", "sillas"},
                      R"("name": "Silla azul", "low": {"model3D_id": "silla", "mainVariant": true})");
        furniture.Add("silla-roja", {"objeto", "sillas"},
                      R"("name": "Silla roja", "low": {"model3D_id": "silla"})");
        furniture.Add("cama", {"objeto", "camas"},
                      R"("name": "Cama Marea", "brand": "LINDE",
                          "info": {"dimensions": {"length": 2100, "height": 900, "width": 1600}}, "low": {"mainVariant": true})");
        return furniture.Json();
    }

    void Open(PanelType type) {
        UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, type, {});
        // Gives the panel time to come to rest before the robot looks for something in it.
        application.Seconds(0.8);
    }

    void Select(Entity& entity) {
        // Picks the object directly and not by a tap on the screen, so it doesn't matter where the
        // camera looks.
        EditionManager::Instance()->m_pickerMode->Pick(entity.Owner());
        application.Seconds(0.8);
    }

    std::vector<Asset_UIElement*> Tiles() { return engine::Scene::FindAll<Asset_UIElement>(); }

    SlowServer server;
};

TEST_F(CataloguePanel, FindsASofaByCategories) {
    Open(PanelType::ASSETS);
    EXPECT_TRUE(user.CanUse("Dormitorio"));
    EXPECT_FALSE(user.CanUse("Cocina")) << "there is nothing in it";
    user.Tap("Salón");
    application.Seconds(0.2);
    user.Tap("Sofás y butacas");
    application.Frames(2);
    EXPECT_TRUE(user.CanUse("Sofá 0"));
    EXPECT_FALSE(user.CanUse("Cama Marea"));

    // From the list this leads back to the categories of "Salón", while "Categorías" goes to the
    // top in one step.
    user.Tap("Un nivel arriba");
    application.Seconds(0.2);
    EXPECT_TRUE(user.CanUse("Sofás y butacas"));
    user.Tap("Categorías");
    application.Seconds(0.2);
    EXPECT_TRUE(user.CanUse("Dormitorio"));
}

TEST_F(CataloguePanel, TheKeyboardGoesAlongWithWhatItChooses) {
    Open(PanelType::ASSETS);
    // Taps and then tells which control has the keyboard, which may be none at all.
    const auto choose = [&](const std::string& name) {
        user.Tap(name);  // which gives it the keyboard, too
        application.Seconds(0.2);
        const engine::Control* selected = engine::Interface::Selected();
        return selected ? selected->Name() : "nobody";
    };
    // Going down hands the keyboard to an entry of the new level, a product's page to its way
    // back, and the way back to the product one came from.
    EXPECT_EQ(choose("Salón"), "Sofás y butacas");
    EXPECT_EQ(choose("Sofás y butacas"), "Sofá 0");
    EXPECT_EQ(choose("Más información: Sofá 3"), "Volver");
    EXPECT_EQ(choose("Volver"), "Sofá 3") << "on whose page one was";
    // This first step leads from the list to "Salón"; the next one reaches the top, where the
    // button itself is gone and an entry has to take the keyboard.
    choose("Un nivel arriba");
    EXPECT_EQ(choose("Un nivel arriba"), "Salón") << "there is no way up any more";
    user.Type("Buscar muebles", "cama");
    user.PressKey("Enter");
    EXPECT_EQ(engine::Interface::Selected()->Name(), "Buscar muebles") << "people may go on typing";
}

TEST_F(CataloguePanel, ShowsTheChosenBrandsOnly) {
    Open(PanelType::ASSETS);
    user.Tap("Marcas");
    user.Tap("Linde");
    EXPECT_TRUE(user.CanUse("Salón")) << "what is in sight follows when the list closes";
    user.Tap("Marcas");
    application.Seconds(0.2);
    // Only the bed is from Linde, so "Dormitorio" stays, while "Salón", with its sofas from
    // Orvanta, has nothing left to show.
    EXPECT_FALSE(user.CanUse("Salón"));
    EXPECT_TRUE(user.CanUse("Dormitorio"));
    user.Type("Buscar muebles", "sofá");
    user.PressKey("Enter");
    EXPECT_TRUE(user.Sees("No hay productos de las marcas elegidas."));

    user.Tap("Marcas");
    user.Tap("Todas");
    user.Tap("Marcas");
    // The search for "sofá" has been there all the time, so its results come back as soon as the
    // brands no longer exclude them.
    EXPECT_TRUE(user.CanUse("Sofá 0"));

    user.Tap("Marcas");
    user.Tap("Orvanta");
    user.Tap("Categorías");
    application.Seconds(0.2);
    EXPECT_FALSE(user.CanUse("Salón")) << "people may also go on without closing it";
    EXPECT_FALSE(user.CanUse("Orvanta"));
}

TEST_F(CataloguePanel, FastScrollingShowsEveryProductWithItsOwnPicture) {
    Open(PanelType::ASSETS);
    UIEvents::Trigger_ShowAssetList({"sofas"}, ObjectType::FURNITURE);
    application.Frames(2);
    auto& scroll = *engine::Scene::Find<engine::RowList>()->Get<engine::ScrollView>();
    std::set<std::string> seen;
    for (int i = 0; i <= 20; ++i) {
        // Moves on by 260 and gives only a single frame, so tiles pass from product to product
        // long before a picture has come.
        scroll.SetOffset({0, 260.0f * static_cast<float>(i)});
        application.Frames(1);
        for (const auto* tile : Tiles()) seen.insert(tile->Id());
        EXPECT_LE(Tiles().size(), 16u) << "only the rows in sight";
    }
    // All 40 sofas had a tile at some step, so no row was skipped on the way down.
    EXPECT_EQ(seen.size(), 40u);
    application.Seconds(0.3);
    // The answer makes room for another question. That has to be for a tile in sight now, not for
    // one of the many products scrolled past.
    const std::string next = server.SendOne();
    const auto isNext = [&](const Asset_UIElement* tile) { return tile->Id() == next; };
    const auto tiles = Tiles();
    EXPECT_TRUE(std::any_of(tiles.begin(), tiles.end(), isNext)) << "what is in sight comes first";
    // The remaining questions fail. After the waiting time the tiles ask again, and only then do
    // the pictures come.
    server.LoseConnection();
    application.Seconds(RemotePicture::PERIOD + 0.5);
    server.SendPictures();
    for (const auto* tile : Tiles()) {
        const auto images = tile->Owner().GetAllBelow<engine::Image>();
        // Compares the texture itself with the one sent for this id, so the late picture of an
        // earlier product would be noticed. A tile has several images, of which one must match.
        const auto hasItsPicture = [&](const engine::Image* image) {
            return image->GetSprite() && image->GetSprite()->texture == server.pictures[tile->Id()];
        };
        EXPECT_TRUE(std::any_of(images.begin(), images.end(), hasItsPicture)) << tile->Id();
    }
}

TEST_F(CataloguePanel, ComesBackToWhereOneWas) {
    Open(PanelType::ASSETS);
    user.Tap("Salón");
    application.Seconds(0.2);
    user.Tap("Sofás y butacas");
    application.Frames(2);
    // Looks for the list anew at each call, because closing and opening the panel may have made
    // another.
    const auto offset = [] {
        return engine::Scene::Find<engine::RowList>()->Get<engine::ScrollView>()->Offset().y;
    };
    engine::Scene::Find<engine::RowList>()->Get<engine::ScrollView>()->SetOffset({0, 1000});
    // Closes the panel altogether. The place in the menu and the scroll offset must come back from
    // what was kept of it.
    UIEvents::Trigger_KillPanel(PanelType::ASSETS, true);
    application.Frames(2);
    Open(PanelType::ASSETS);
    EXPECT_EQ(offset(), 1000);
    EXPECT_TRUE(user.Sees("Salón / Sofás y butacas"));
    user.Tap("Un nivel arriba");
    application.Seconds(0.2);
    EXPECT_TRUE(user.CanUse("Estanterías") || user.CanUse("Sofás y butacas"));
}

TEST_F(CataloguePanel, WhatIsLookedAtStaysWhenTheCatalogueComesAnew) {
    Open(PanelType::ASSETS);
    const auto scroll = [] { return engine::Scene::Find<engine::RowList>()->Get<engine::ScrollView>(); };
    // Once for a list found by its words and once for a search, as both have to be asked again
    // when the records change.
    for (const bool isSearch : {false, true}) {
        if (isSearch)
            UIEvents::Trigger_SearchAssets("sof");
        else
            UIEvents::Trigger_ShowAssetList({"sofas"}, ObjectType::FURNITURE);
        application.Frames(2);
        scroll()->SetOffset({0, 1000});
        application.Frames(2);
        // The two rounds load different names, so the second can't pass with what the first has
        // loaded. Both names contain "sof", so the search still finds the same sofas.
        const std::string first = Tiles().front()->Id(), name = isSearch ? "Sofá blanco" : "Sofá nuevo";
        DataProvider::Instance().DeserializeObjectsJson(Furniture(name));
        application.Frames(2);
        EXPECT_EQ(scroll()->Offset().y, 1000);
        // The same product at the same place, but with its new name: the tile has to take the new
        // record though the id hasn't changed.
        EXPECT_EQ(Tiles().front()->Id(), first);
        EXPECT_TRUE(user.CanUse(name + " 10"));
    }
}

TEST_F(CataloguePanel, FindsProductsByName) {
    Open(PanelType::ASSETS);
    // Blanks at the ends don't count: this leaves three letters, too few for the field, while
    // "cama " leaves four. The heading shows the text without its blank, too.
    user.Type("Buscar muebles", " cam ");
    user.PressKey("Enter");
    EXPECT_FALSE(user.CanUse("Cama Marea")) << "too short to look for";
    user.Type("Buscar muebles", "cama ");
    user.PressKey("Enter");
    EXPECT_TRUE(user.CanUse("Cama Marea"));
    EXPECT_FALSE(user.CanUse("Sofá 0"));
    EXPECT_TRUE(user.Sees("Resultados de «cama»"));
}

TEST_F(CataloguePanel, AProductsPageLeadsBackToTheList) {
    Open(PanelType::ASSETS);
    user.Type("Buscar muebles", "marea");
    user.PressKey("Enter");
    user.Tap("Más información: Cama Marea");
    application.Seconds(0.8);
    // The record gives the length as 2100 in millimetres, and the page shows it in centimetres.
    EXPECT_TRUE(user.Sees("210 cm")) << "its length";
    EXPECT_TRUE(user.CanUse("Colocar en la habitación"));
    UIEvents::Trigger_ChangeButtonInspectorStatus(false);
    EXPECT_FALSE(user.CanUse("Colocar en la habitación")) << "the shop no longer has it";
    user.Tap("Volver");
    application.Seconds(0.8);
    EXPECT_TRUE(user.CanUse("Cama Marea"));
    EXPECT_TRUE(user.Sees("Resultados de «marea»"));
    EXPECT_TRUE(user.CanUse("Buscar")) << "what was searched for is still in the field";
    // Going to the categories ends the search, so its button can't be used any more.
    user.Tap("Categorías");
    EXPECT_FALSE(user.CanUse("Buscar"));
}

TEST_F(CataloguePanel, APhonesBackLeadsUpLevelByLevel) {
    Open(PanelType::ASSETS);
    for (const char* way : {"Salón", "Sofás y butacas", "Más información: Sofá 0"}) {
        user.Tap(way);
        application.Seconds(0.8);
    }
    // The same steps in reverse. Each Back has to bring the page on which that step was tapped,
    // one level at a time.
    for (const char* before : {"Más información: Sofá 0", "Sofás y butacas", "Salón"}) {
        EXPECT_FALSE(user.CanUse(before));
        user.PressKey("BrowserBack");
        application.Seconds(0.8);
        EXPECT_TRUE(user.CanUse(before));
    }
}

TEST_F(CataloguePanel, FindsWhereAProductIsOffered) {
    ASSERT_TRUE(ShowInCatalogue(*DataProvider::Instance().FindObjectJson("cama")));
    application.Seconds(0.8);
    EXPECT_TRUE(user.Sees("Catálogo / Dormitorio / Camas"));
    EXPECT_TRUE(user.CanUse("Cama Marea"));
    // The jump has filled in the levels above the list as well, so the way up works as if one had
    // come through the menu.
    user.Tap("Un nivel arriba");
    application.Seconds(0.2);
    EXPECT_TRUE(user.CanUse("Camas"));

    // The panel is already open at the beds here, so a jump must also change a catalogue that is
    // in sight.
    ASSERT_TRUE(ShowInCatalogue(*DataProvider::Instance().FindObjectJson("sofa-30")));
    application.Seconds(0.8);
    EXPECT_TRUE(user.CanUse("Sofá 30")) << "far down in a long list";

    // Has no id and isn't in the catalogue; its words alone decide. The last of them, "camas
    // infantiles", leads it past the ordinary beds.
    ObjectJson cot;
    cot.filters.subType = {"objeto", "camas", "camas infantiles"};
    ASSERT_TRUE(ShowInCatalogue(cot));
    application.Seconds(0.8);
    EXPECT_TRUE(user.Sees("Catálogo / Infantil / Camas infantiles"));

    // No list has its last word nor fits it otherwise, so the answer is false.
    ObjectJson unknown;
    unknown.filters.subType = {"objeto", "barcos"};
    EXPECT_FALSE(ShowInCatalogue(unknown));
}

TEST_F(CataloguePanel, LeadsFromAnObjectInTheRoomToWhereItIsOffered) {
    const auto bed = DataProvider::Instance().FindObjectJson("cama");
    ObjectEntity& object = Object3dEntityBuilder().InstantiateAsset3dEntity(bed, {}, {});
    // The bed is from Linde, which this filter excludes. The jump has to drop the filter, or the
    // list would open without the bed.
    DataProvider::Instance().settedBrandsFilters = {"orv"};
    Select(object);
    user.Tap("Ver en catálogo");
    application.Seconds(0.8);
    EXPECT_TRUE(user.CanUse("Cama Marea")) << "also while another brand is chosen";
}

TEST_F(CataloguePanel, AProductInTheRoomCanBecomeAnotherVersionAndGo) {
    const auto blue = DataProvider::Instance().FindObjectJson("silla-azul");
    const engine::Ref<ObjectEntity> chair = Object3dEntityBuilder().InstantiateAsset3dEntity(blue, {}, {});
    Select(*chair);
    // Makes the page offer the light of a lamp. The choice has to survive the change of version
    // below, which shows the page anew.
    UIEvents::Trigger_ShowExtraPanel(ExtraPanelType::LampIlumination);
    application.Frames(2);
    EXPECT_TRUE(user.CanUse("Cálida"));
    EXPECT_FALSE(user.CanUse("Girar al otro lado"));
    user.Tap("Silla roja");
    application.Frames(2);
    EXPECT_EQ(chair->m_objectJson->_id, "silla-roja");
    EXPECT_EQ(engine::Interface::Selected()->Name(), "Silla roja") << "from there on to the next one";
    EXPECT_TRUE(user.CanUse("Cálida")) << "it is still a lamp";
    // Undone through JobManager, which leaves the object selected and its page open, so the next
    // tap can choose the red one again.
    JobManager::Instance()->UndoJob();
    application.Frames(2);
    EXPECT_EQ(chair->m_objectJson->_id, "silla-azul");
    user.Tap("Silla roja");
    application.Frames(2);
    EXPECT_EQ(chair->m_objectJson->_id, "silla-roja") << "the page follows, and each version has its place";
    // With the page closed, the undo must still change the chair but not bring the page back.
    UIEvents::Trigger_AnimClosePanel(PanelContainer::SIDE);
    application.Seconds(0.8);
    JobManager::Instance()->UndoJob();
    application.Frames(2);
    EXPECT_EQ(chair->m_objectJson->_id, "silla-azul");
    EXPECT_FALSE(user.CanUse("Ver en catálogo")) << "the page stays closed";
    Select(*chair);
    user.Tap("Quitar");
    application.Seconds(0.8);
    // The chair is switched off and not destroyed, so the reference can still be read here.
    EXPECT_FALSE(chair->Owner().IsActive());
    EXPECT_FALSE(user.CanUse("Quitar"));
}

TEST_F(CataloguePanel, WhoWalksThroughTheRoomOnlyLooksAtItsProducts) {
    const auto bed = DataProvider::Instance().FindObjectJson("cama");
    const engine::Ref<ObjectEntity> object = Object3dEntityBuilder().InstantiateAsset3dEntity(bed, {}, {});
    // Set before the object is selected: in this view its page opens with the name, but without
    // the buttons that would change the room.
    manager.SetMode(manager.fpsController.get(), false, false);
    Select(*object);
    EXPECT_TRUE(user.Sees("Cama Marea"));
    EXPECT_FALSE(user.CanUse("Quitar"));
    EXPECT_FALSE(user.CanUse("Ver en catálogo"));
}

TEST_F(CataloguePanel, ThePageOfAnObjectInTheRoomClosesWhenSomethingElseIsSelected) {
    const auto bed = DataProvider::Instance().FindObjectJson("cama");
    ObjectEntity& object = Object3dEntityBuilder().InstantiateAsset3dEntity(bed, {}, {});
    Select(object);
    EXPECT_TRUE(user.CanUse("Ver en catálogo"));
    // The room takes over the selection, so the page of the bed has to go with it.
    Select(test::Home::Rectangle(0, 0, 4, 3));
    EXPECT_FALSE(user.Sees("Cama Marea"));
}

TEST_F(CataloguePanel, ThePageOfAnObjectWhosePlacingIsUndoneCloses) {
    const auto bed = DataProvider::Instance().FindObjectJson("cama");
    JobManager::Instance()->AddJob(std::make_shared<Object3dInstallationJobCommand>(engine::Vector3(), bed));
    // AddJob has placed the bed at once. It is the only one in the home, so the first in the list
    // is the right one.
    Select(*test::Home::Scene().GetAllFloorAssetsWithoutLocation().ToList().front());
    EXPECT_TRUE(user.CanUse("Quitar"));
    // Goes through EditionManager, as the shortcut in the interface would, and not through
    // JobManager, whose undo leaves the page open in the test of the versions.
    EditionManager::Instance()->Undo();
    application.Seconds(0.8);
    EXPECT_FALSE(user.CanUse("Quitar")) << "it would remove what isn't there, and nobody could redo it";
}

TEST_F(CataloguePanel, ThePageOfAnObjectInTheRoomClosesWhenThatIsNoLongerSelected) {
    const auto bed = DataProvider::Instance().FindObjectJson("cama");
    ObjectEntity& object = Object3dEntityBuilder().InstantiateAsset3dEntity(bed, {}, {});
    // A second bed, placed by a job. Undo and redo act on this one, while the selected bed was
    // placed without a job and stays where it is.
    JobManager::Instance()->AddJob(std::make_shared<Object3dInstallationJobCommand>(engine::Vector3(), bed));
    EditionManager& editing = *EditionManager::Instance();
    // The order counts: the redo needs the undo before it. Each round selects the bed again, so
    // each end is tried with an open page.
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"another edit is undone", [&] { editing.Undo(); }},
        {"it is done again", [&] { editing.Redo(); }},
        {"another view", [&] { manager.SetMode(manager.orbitController.get(), false, false); }},
        {"something is placed", [&] { editing.SetPlaceObjectMode(bed); }},
    };
    for (const auto& [name, end] : ends) {
        Select(object);
        EXPECT_TRUE(user.CanUse("Quitar")) << name;
        end();
        application.Seconds(0.8);
        EXPECT_FALSE(user.CanUse("Quitar")) << name;
    }
}

TEST_F(CataloguePanel, AnotherTapOnAnObjectOpensItsPageAgain) {
    const auto bed = DataProvider::Instance().FindObjectJson("cama");
    ObjectEntity& object = Object3dEntityBuilder().InstantiateAsset3dEntity(bed, {}, {});
    Select(object);
    user.Tap("Cerrar");
    application.Seconds(0.8);
    EXPECT_FALSE(user.CanUse("Ver en catálogo"));
    // Only the page was closed, by hand. Picking the same object again must open it and not be
    // passed over as no change.
    Select(object);
    EXPECT_TRUE(user.CanUse("Ver en catálogo"));
}

TEST_F(CataloguePanel, WindowsMadeToMeasureGetTheirSizeFirst) {
    BuildMeasures::buildHeight = 3.2f;
    const auto window = DataProvider::Instance().FindConstructiveObjectJson("window");
    UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::INSPECTOR, {window});
    application.Seconds(0.8);
    // Sizes are in centimetres unless a unit is typed, so "2 m" is 200, and a comma works like a
    // point. The room is 320 high: 295 still fits and 295.5 doesn't. For the width 30 is accepted
    // and 29.5 isn't. An empty field or an unknown unit such as "l" gives no size.
    const struct {
        const char *length, *height;
        bool fits;
    } cases[] = {{"", "200", false},     {"30", "295", true},   {"29,5", "200", false},
                 {"80", "295.5", false}, {"80.5", "200", true}, {"90 cm", "2 m", true},
                 {"90 l", "200", false}};
    for (const auto& one : cases) {
        user.Type("Ancho", one.length);
        user.Type("Alto", one.height);
        EXPECT_EQ(user.CanUse("Colocar en la habitación"), one.fits) << one.length << " x " << one.height;
    }
    // Gives the window a wall to go into; the point used below is the middle of one that is 6
    // long.
    test::Home::Rectangle(0, 0, 6, 4);
    // The height is still 200 from the last case, so the window becomes 805 by 2000 in
    // millimetres.
    user.Type("Ancho", "80.5");
    user.Tap("Colocar en la habitación");
    // PlaceAt returns a message, and an empty one means that the window was placed.
    EXPECT_EQ(EditionManager::Instance()->placeWallObjectMode->PlaceAt({3, 0, 0}), "");
    const auto placed = engine::Scene::Find<WallObject3dEntity>();
    ASSERT_TRUE(placed);
    EXPECT_FLOAT_EQ(placed->ObjectDimensions.x, 805);
    EXPECT_FLOAT_EQ(placed->ObjectDimensions.y, 2000);
    // The typed size went into a copy. Written into the shared record, it would turn up again for
    // everyone who opens this window later.
    EXPECT_FLOAT_EQ(window->GetNewLength(), 0) << "the catalogue's own has no size yet";
}

TEST_F(CataloguePanel, ATypedSizeHoldsForTheNextColour) {
    // With a mouse, a product goes on being carried after the tap on the button, so the page can
    // still change it before it is put down.
    user.tool = engine::PointerEvent::Tool::Mouse;
    test::Home::Rectangle(0, 0, 6, 4);
    UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::INSPECTOR,
                                {DataProvider::Instance().FindConstructiveObjectJson("window")});
    application.Seconds(0.8);
    user.Type("Ancho", "80");
    // Only the width is typed so far. It moves on to the black window, where the height is still
    // needed before the button works.
    user.Tap("Ventana negra");
    EXPECT_FALSE(user.CanUse("Colocar en la habitación")) << "half a size";
    user.Type("Alto", "120");
    user.Tap("Colocar en la habitación");
    // There and back again while the window is carried: the size must survive both changes, and
    // the version chosen last is the one placed.
    user.Tap("Ventana a medida");
    user.Tap("Ventana negra");
    EXPECT_TRUE(user.CanUse("Colocar en la habitación"));
    EXPECT_EQ(EditionManager::Instance()->placeWallObjectMode->PlaceAt({3, 0, 0}), "");
    const auto placed = engine::Scene::Find<WallObject3dEntity>();
    ASSERT_TRUE(placed);
    EXPECT_EQ(placed->m_objectJson->_id, "window-black");
    // The typed 80 by 120 centimetres, in millimetres.
    EXPECT_EQ(placed->ObjectDimensions, (engine::Vector3{800, 1200, 0}));
}

TEST_F(CataloguePanel, BoxesOfTheUsersSizeAreCarriedIntoTheRoom) {
    BuildMeasures::buildHeight = 3.2f;
    Open(PanelType::CONSTRUCTIVE_ELEMENTS);
    // The highest size that fits and the first that doesn't, in a room of 320: on the floor 315 is
    // allowed, on the wall 305.
    const struct {
        const char *box, *highest, *tooHigh;
    } cases[] = {{"Caja de suelo", "315", "316"}, {"Caja de pared", "305", "306"}};
    for (const auto& [box, highest, tooHigh] : cases) {
        SCOPED_TRACE(box);
        user.Tap("Cajas");
        application.Frames(2);
        user.Tap("Escribir medidas: " + std::string(box));
        application.Seconds(0.8);
        EXPECT_TRUE(user.Sees("N/D"));
        EXPECT_FALSE(user.Sees("Disponible")) << "no shop has it";
        user.Type("Ancho", "120");
        user.Type("Alto", tooHigh);
        user.Type("Fondo", "60");
        EXPECT_FALSE(user.CanUse("Colocar en la habitación"));
        user.Type("Alto", highest);
        EXPECT_TRUE(user.CanUse("Colocar en la habitación"));
        // Just too small, just too large, and a way of writing 100 that would be in range but
        // isn't accepted as a typed size.
        for (const char* depth : {"9,9", "1001", "1e2"}) {
            user.Type("Fondo", depth);
            EXPECT_FALSE(user.CanUse("Colocar en la habitación")) << depth;
        }
        // Back to the categories, so that the next box starts from the same place.
        user.Tap("Volver");
        application.Seconds(0.8);
        user.Tap("Categorías");
        application.Seconds(0.2);
    }
    user.Tap("Cajas");
    application.Frames(2);
    user.Tap("Escribir medidas: Caja de suelo");
    application.Seconds(0.8);
    for (const char* side : {"Ancho", "Alto", "Fondo"}) user.Type(side, "50");
    // A touch that is held carries the box off from the button itself, without a tap first. The
    // pointer stays down, so the mode can be looked at.
    user.Hold(user.PlaceOf("Colocar en la habitación"), 0.4);
    auto& edition = *EditionManager::Instance();
    EXPECT_EQ(edition.GetCurrentMode(), edition.placeObjectMode.get());
}

TEST_F(CataloguePanel, BoxesAreFoundWhereTheyAreListed) {
    Open(PanelType::CONSTRUCTIVE_ELEMENTS);
    // The searches begin inside the list of boxes, but they aren't bound to it: the door below is
    // found from here as well.
    user.Tap("Cajas");
    const auto search = [&](const char* text) {
        user.Type("Buscar elementos", text);
        user.PressKey("Enter");
        application.Frames(2);
    };
    // Boxes are records of another kind than doors. One search field has to find both, each by its
    // own words.
    search("techo");
    EXPECT_TRUE(user.CanUse("Caja de techo"));
    EXPECT_FALSE(user.CanUse("Caja de suelo"));
    search("puerta");
    EXPECT_TRUE(user.CanUse("Puerta lisa"));
}

TEST_F(CataloguePanel, WhatAMouseCarriesBecomesWhatItsPageShows) {
    BuildMeasures::buildHeight = 3.2f;
    user.tool = engine::PointerEvent::Tool::Mouse;
    // Finds where a point of the floor is on the screen and taps there, so the test doesn't depend
    // on the camera's position.
    const auto putDown = [&](float x) {
        const engine::Vector3 place = camera.WorldToScreen({x, 0, 0});
        user.TapAt({place.x, place.y});
        application.Frames(2);
    };
    const auto chair = DataProvider::Instance().FindObjectJson("silla-azul");
    UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::INSPECTOR, {chair});
    application.Seconds(0.8);
    user.Tap("Colocar en la habitación");
    // The blue chair is already carried when the red one is chosen, and what is put down has to be
    // the red one.
    user.Tap("Silla roja");
    putDown(0);
    const auto placed = engine::Scene::Find<Object3dEntity>();
    ASSERT_TRUE(placed);
    EXPECT_EQ(placed->m_objectJson->_id, "silla-roja");

    Open(PanelType::CONSTRUCTIVE_ELEMENTS);
    user.Tap("Cajas");
    application.Frames(2);
    user.Tap("Escribir medidas: Caja de suelo");
    application.Seconds(0.8);
    for (const char* side : {"Ancho", "Alto", "Fondo"}) user.Type(side, "50");
    user.Tap("Colocar en la habitación");
    // Typed while the box is carried with a width of 50. The carried box has to take the new
    // width, which is 0.8 in metres once it stands.
    user.Type("Ancho", "80");
    user.Tap("Volver");
    application.Seconds(0.8);
    EXPECT_TRUE(user.Sees("Toca o haz clic donde quieras colocarlo"));
    // Two metres from the chair put down before, so the two don't get in each other's way.
    putDown(-2);
    EXPECT_FALSE(user.Sees("Toca o haz clic donde quieras colocarlo")) << "though its page is gone";
    const auto box = engine::Scene::Find<VexaCubeEntity>();
    ASSERT_TRUE(box);
    EXPECT_FLOAT_EQ(box->GetWidth(), 0.8f);
}

TEST_F(CataloguePanel, AProductGoesWithThePointerIntoTheRoom) {
    auto& edition = *EditionManager::Instance();
    Open(PanelType::ASSETS);
    user.Tap("Dormitorio");
    application.Seconds(0.2);
    user.Tap("Camas");
    application.Frames(2);
    // Let go after 0.1 seconds this is a tap, which takes nothing along. Held for 0.4 seconds, the
    // same press takes the bed.
    user.Hold(user.PlaceOf("Cama Marea"), 0.1);
    user.Release();
    application.Seconds(0.4);
    EXPECT_NE(edition.GetCurrentMode(), edition.placeObjectMode.get()) << "a tap";
    user.Hold(user.PlaceOf("Cama Marea"), 0.4);
    EXPECT_EQ(edition.GetCurrentMode(), edition.placeObjectMode.get());
    user.Release();

    Open(PanelType::CONSTRUCTIVE_ELEMENTS);
    user.Tap("Puertas");
    application.Frames(2);
    user.tool = engine::PointerEvent::Tool::Mouse;
    // Leaves the door in the mouse's hand, so that what follows has something to end.
    const auto carryDoor = [&] {
        user.Drag(user.PlaceOf("Puerta lisa"), {300, 400});
        EXPECT_EQ(edition.GetCurrentMode(), edition.placeWallObjectMode.get());
    };
    carryDoor();
    // A click on a tile puts away what is carried and only gives a hint, so the editor is back to
    // picking.
    user.Tap("Puerta lisa");
    EXPECT_EQ(edition.GetCurrentMode(), edition.m_pickerMode.get());
    carryDoor();
    user.Tap("Categorías");
    application.Seconds(0.2);
    user.Tap("Cajas");
    application.Frames(2);
    application.Seconds(4);  // until the hint before it is gone
    // The tile ends the carrying of the door before it finds that the box has no size. Otherwise
    // the door would still be carried while the hint speaks of the box.
    user.Drag(user.PlaceOf("Caja de suelo"), {300, 400});
    EXPECT_EQ(edition.GetCurrentMode(), edition.m_pickerMode.get()) << "it has no size yet, and is no door";
    EXPECT_TRUE(user.Sees("Escribe antes sus medidas"));
}

}  // namespace
}  // namespace app
