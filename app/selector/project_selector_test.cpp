// The project selector as people meet it after the sign-in, against the real local cloud.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <set>

#include "app/catalogue/assets/memory_usage.h"
#include "app/core/session.h"
#include "app/home/rooms/location.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/world_manager.h"
#include "app/projects/save_and_load_manager.h"
#include "app/selector/popup_project.h"
#include "app/selector/scene_button.h"
#include "app/selector/scene_button_thumbnail.h"
#include "app/selector/template_project_button.h"
#include "app/selector/test_selector.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/popups/popup_manager.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/light/skybox_controller.h"
#include "app/view/scenery.h"
#include "engine/io/culture.h"

namespace app {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;

class ProjectSelectorTest : public SelectorTest {
protected:
    // The user's own projects from now on, as the server lists them.
    void Own(const std::vector<std::string>& names, const char* entry = "Mis proyectos") {
        std::string list;
        for (size_t i = 0; i < names.size(); ++i) {
            list += fmt::format(
                R"({}{{"_id": "p{}", "name": "{}", "type": "scenelow", "author": "{}", "createTimestamp": "{}"}})",
                i ? "," : "", i, names[i], Session::m_userId, 1'000'000 + (i * 7 % names.size()) * 100'000);
        }
        Answer("typeFilter=scenelow", 200, "[" + list + "]");
        user->Tap(entry);
        WaitForList();
    }
    static std::vector<Location*> Rooms() { return engine::Scene::FindAll<Location>(); }
    // A home with a room, of which only a copy stays.
    void LeaveUnsaved() {
        user->Tap("Crear");
        WaitFor([] { return !Rooms().empty() && !Loading::isCovering; });
        SaveAndLoadManager::Instance().AutoSaveScene();
        SaveAndLoadManager::Instance().StartNewProject();
        UIEvents::Trigger_PopupOpen(PopupType::PROJECT_SELECTOR, "", "", {});
        application->Frames(2);
    }
};

TEST_F(ProjectSelectorTest, ARoomOfTheTypedSizeStandsAfterOneClick) {
    EXPECT_FALSE(user->CanUse("Cerrar y volver al proyecto")) << "there is none yet";
    user->Type("Ancho", "0,49");
    user->Tap("Crear");
    EXPECT_TRUE(user->Sees("cada lado mide entre 0,5 y 100 m"));
    EXPECT_THAT(Rooms(), IsEmpty());

    user->Type("Ancho", "4");
    user->Type("Largo", "3.0");
    user->Tap("Crear");
    WaitFor([] { return !Rooms().empty() && !Loading::isCovering; });
    EXPECT_FALSE(PopupManager::isAnyPopupOpened);
    std::vector<engine::Vector3> corners;
    for (const VertexEntity& corner : WorldManager::Instance()->hierarchyIterator->GetVertices()) {
        const engine::Vector3 place = corner.Pose().Position();
        corners.push_back({std::fabs(place.x), 0, std::fabs(place.z)});
    }
    EXPECT_EQ(corners, std::vector(4, engine::Vector3{2.05f, 0, 1.55f}));
}

TEST_F(ProjectSelectorTest, ANewProjectBeginsInTheSunWhateverTheOneBeforeLookedLike) {
    auto& sun = *Scenery::Instance().m_dirLightController;
    const auto& sky = *Scenery::Instance().m_skyboxController;
    sun.SetLightMode(LightMode::night);
    sun.SetYAxisRotation(200);
    sun.lastHdriId = "dusk";
    user->Type("Ancho", "0,2");
    user->Tap("Crear");
    EXPECT_EQ(sun.GetLightMode(), LightMode::night) << "nothing has begun yet";
    user->Tap("Empezar");
    application->Frames(2);
    EXPECT_EQ(sun.GetLightMode(), LightMode::sunny);
    EXPECT_EQ(sun.lastHdriId, "0HDR");
    EXPECT_EQ(sun.radialSliderValue, 15);
    EXPECT_EQ(sky.GetSkyboxRotation(), -15);
}

TEST_F(ProjectSelectorTest, ReadsMetresAsPeopleWriteThem) {
    const std::pair<const char*, std::optional<float>> cases[]{
        {"3.5", 3.5f}, {"4,2", 4.2f}, {" 4 ", 4.0f}, {"1.000", 1.0f}, {"0,5", 0.5f}, {"0,49", {}}, {"-3", {}},
        {"", {}},      {"tres", {}},  {"nan", {}},   {"100", 100.0f}, {"999", {}},   {"4 m", 4.0f}};
    for (const auto& [text, metres] : cases)
        EXPECT_EQ(TemplateProjectButton::ReadMetres(text), metres) << text;
}

TEST_F(ProjectSelectorTest, SaysWhatIsWrongWithASize) {
    user->Type("Ancho", "abc");
    user->Tap("Crear");
    EXPECT_TRUE(user->Sees("«abc»: escribe los metros con números"));
    user->Type("Ancho", "4");
    user->Type("Largo", "999");
    user->Tap("Crear");
    EXPECT_TRUE(user->Sees("«999»: cada lado mide entre"));
}

TEST_F(ProjectSelectorTest, FindsAndSortsProjects) {
    Own({"Salón", "ático", "Zaguán", "Baño"});
    EXPECT_THAT(Names(), ElementsAre("Salón", "ático", "Zaguán", "Baño"));
    user->Tap("Nombre");
    EXPECT_THAT(Names(), ElementsAre("ático", "Baño", "Salón", "Zaguán"));
    user->Tap("Nombre");
    EXPECT_THAT(Names(), ElementsAre("Zaguán", "Salón", "Baño", "ático"));
    user->Tap("Fecha");
    EXPECT_THAT(Names(), ElementsAre("ático", "Zaguán", "Baño", "Salón"));
    user->Type("Buscar", "ÁT");
    EXPECT_THAT(Names(), ElementsAre("ático"));
    user->Type("Buscar", "bano");
    EXPECT_THAT(Names(), ElementsAre("Baño"));
    user->Type("Buscar", "x");
    EXPECT_THAT(Names(), IsEmpty());
    EXPECT_TRUE(user->Sees("Ningún proyecto se llama así."));
    user->Tap("Fecha");
    EXPECT_EQ(Names().size(), 4u) << "sorting ends the search";
    EXPECT_FALSE(user->Sees("Ningún proyecto se llama así."));
    user->Type("Buscar", "B");
    user->Type("Buscar", "");
    EXPECT_EQ(Names().size(), 4u);

    Own({"Дом 1", "Zaguán", "Łódź", "Сад 0", "Loft"});
    user->Tap("Nombre");
    EXPECT_THAT(Names(), ElementsAre("Łódź", "Loft", "Zaguán", "Дом 1", "Сад 0"));
}

TEST_F(ProjectSelectorTest, WhatIsTypedWaitsForTheListAndStaysWhenThePhoneIsTurned) {
    Own({"Salón", "ático"});
    application->network.held = "typeFilter=scenelow";
    user->Tap("Mis proyectos");
    application->Frames(2);
    user->Type("Buscar", "sa");
    application->network.held = {};
    WaitForList();
    EXPECT_THAT(Names(), ElementsAre("Salón"));

    application->display.shape = {{390, 844}, {0, 0, 390, 844}, 1};
    application->Frames(2);
    WaitForList();
    EXPECT_TRUE(user->Sees("sa"));
    EXPECT_THAT(Names(), ElementsAre("Salón"));
}

TEST_F(ProjectSelectorTest, ShowsWhatColleaguesHaveMadeAndNoStranger) {
    const auto record = [](const char* name, const std::string& author, const std::string& team) {
        return fmt::format(
            R"({{"_id": "{0}", "name": "{0}", "type": "scenelow", "author": "{1}", "accountID": "{2}"}})",
            name, author, team);
    };
    Answer("typeFilter=scenelow", 200,
           "[" + record("own", std::to_string(Session::m_userId), Session::m_crmAccountId) + "," +
               record("colleague", "77", Session::m_crmAccountId) + "," + record("stranger", "78", "other") +
               "]");
    user->Tap("Mis proyectos");
    WaitForList();
    EXPECT_THAT(Names(), ElementsAre("own"));
    EXPECT_TRUE(user->CanUse("Borrar own"));
    user->Tap("Del equipo");
    WaitForList();
    EXPECT_THAT(Names(), ElementsAre("colleague"));
    EXPECT_FALSE(user->CanUse("Borrar colleague"));
}

TEST_F(ProjectSelectorTest, HasRoomForTheListInTheSmallestWindow) {
    application->display.shape = {{320, 256}, {0, 0, 320, 256}, 1};
    application->Frames(2);
    Own({}, "Proyectos");
    user->Tap("Empieza un proyecto");  // scrolls there
    application->Frames();
    EXPECT_TRUE(user->CanUse("Empezar"));
    Own({"Ático"}, "Proyectos");
    for (const char* control : {"Abrir Ático", "Fecha", "Buscar", "Del equipo"}) user->PlaceOf(control);
}

TEST_F(ProjectSelectorTest, ScrollsThousandsOfProjectsWithTheWorkOfThoseInSight) {
    std::vector<std::string> names;
    for (int i = 0; i < 2000; ++i) names.push_back("Proyecto " + std::to_string(i));
    Own(names);
    const auto tiles = [] { return engine::Scene::FindAll<SceneButton>(engine::Inactive::Include).size(); };
    auto& list = *engine::Scene::Find<engine::RowList>();
    int filled = 0;
    engine::Object listener;
    list.onFill.Add(&listener, [&filled](int, engine::SceneObject&) { ++filled; });
    const size_t before = tiles();
    EXPECT_LT(before, 60u);
    auto& scroll = *list.Get<engine::ScrollView>();
    for (int i = 1; i <= 100; ++i) {
        scroll.SetOffset({0, static_cast<float>(i) * 100});
        application->Frames();
    }
    EXPECT_LE(tiles(), before + 8);
    EXPECT_LT(filled, 100) << "each row once, as it comes into sight";
    scroll.SetPosition({1, 0});
    application->Frames();
    EXPECT_EQ(Names().back(), "Proyecto 1999");
}

TEST_F(ProjectSelectorTest, AFailedOpeningLeavesEverythingAsItWasAndCanBeRepeated) {
    Own({"Salón"});
    Answer("assets/p0/file", 500);
    const engine::Vector2 tile = user->PlaceOf("Abrir Salón");
    user->Drag(tile, tile + engine::Vector2{0, 9});
    EXPECT_NE(asked.back(), "GET assets/p0/file") << "a finger that moves doesn't open anything";

    user->Tap("Abrir Salón");
    WaitFor([this] { return user->Sees("No se ha podido abrir el proyecto"); });
    asked.clear();
    user->Tap("Reintentar");
    WaitFor([this] { return user->Sees("No se ha podido abrir el proyecto"); });
    EXPECT_THAT(asked, IsSupersetOf({"GET assets/p0/file"}));
    user->Tap("Cancelar");
    EXPECT_THAT(Names(), ElementsAre("Salón"));
}

TEST_F(ProjectSelectorTest, WhoseSignInHasExpiredHearsOfNothingElseThanThat) {
    user->Tap("Proyectos de ejemplo");
    WaitForList();
    Answer("assets/", 401);
    user->Tap("Abrir " + Names().at(0));
    WaitFor([this] { return user->CanUse("Iniciar sesión"); });
    user->Tap("Iniciar sesión");
    application->Seconds(5);
    EXPECT_FALSE(Loading::isCovering);
    EXPECT_TRUE(user->CanUse("E-mail"));
    EXPECT_FALSE(user->Sees("No se ha podido abrir el proyecto"));
}

TEST_F(ProjectSelectorTest, SaysWhatIsWrongWithACodeAndOpensTheRightOne) {
    user->Tap("Abrir por código");
    user->Type("Código del proyecto", " ../a?b ");
    user->Tap("Abrir");
    WaitFor([this] { return user->Sees("No hay ningún proyecto con este código."); });
    EXPECT_THAT(asked, IsSupersetOf({"GET assets/..%2Fa%3Fb"}));

    user->Type("Código del proyecto", "demo-home");
    user->PressKey("Enter");
    WaitFor([] { return !PopupManager::isAnyPopupOpened; });
    EXPECT_TRUE(Loading::isCovering) << "until its rooms stand";
}

TEST_F(ProjectSelectorTest, DeletesAProjectWithItsPictureAfterAsking) {
    const std::string record =
        R"([{"_id": "p0", "name": "<b>Salón", "type": "scenelow", "thumbnailId": "t0", "author": ")" +
        std::to_string(Session::m_userId) + "\"}]";
    Answer("typeFilter=scenelow", 200, record);
    user->Tap("Mis proyectos");
    WaitForList();
    user->Tap("Borrar <b>Salón");
    application->Seconds(0.2);
    EXPECT_TRUE(user->Sees("<b>Salón?"));
    user->Tap("Cancelar");
    EXPECT_THAT(Deleted(), IsEmpty());

    // The picture has gone with an earlier try.
    Answer("assets/t0", 404);
    Answer("DELETE assets/p0", 200, "{}");
    user->Tap("Borrar <b>Salón");
    Answer("typeFilter=scenelow", 200, "[]");
    user->Tap("Borrar");
    WaitFor([this] { return user->Sees("Todavía no tienes proyectos"); });
    EXPECT_THAT(Deleted(), ElementsAre("DELETE assets/t0", "DELETE assets/p0"));
}

TEST_F(ProjectSelectorTest, ADeletionLeavesTheListAsItIsSortedAndScrolled) {
    std::vector<std::string> names;
    for (int i = 10; i < 90; ++i) names.push_back("Casa " + std::to_string(i));
    Own(names);
    user->Tap("Nombre");
    user->Tap("Nombre");
    auto& scroll = *engine::Scene::Find<engine::RowList>()->Get<engine::ScrollView>();
    scroll.SetPosition({1, 0.5f});
    application->Frames();
    const auto before = Names();
    const engine::Vector2 offset = scroll.Offset();

    Answer("DELETE assets/", 200, "{}");
    user->Tap("Borrar " + before[4]);
    application->Seconds(0.2);
    user->Tap("Borrar");
    WaitForList();
    auto after = before;
    after.erase(after.begin() + 4);
    const auto shown = Names();
    EXPECT_EQ(std::vector(shown.begin(), shown.begin() + 8), std::vector(after.begin(), after.begin() + 8));
    EXPECT_EQ(scroll.Offset(), offset);
}

TEST_F(ProjectSelectorTest, UnsavedHomesAreDiscardedOneByOneOnTheFirstPage) {
    LeaveUnsaved();
    LeaveUnsaved();
    const auto discard = [this] {
        user->Tap("Descartar Guardado automático");
        application->Seconds(0.2);
        user->Tap("Borrar");
        application->Seconds(0.5);
        EXPECT_FALSE(user->Sees("Error"));
    };
    EXPECT_TRUE(user->Sees("y más en Mis proyectos"));
    EXPECT_TRUE(user->Sees("Solo está en este navegador"));
    discard();
    EXPECT_TRUE(user->CanUse("Continuar Guardado automático")) << "the other one";
    EXPECT_FALSE(user->Sees("y más en Mis proyectos"));
    discard();
    EXPECT_FALSE(user->Sees("Tienes un proyecto sin guardar"));
    EXPECT_TRUE(user->CanUse("Empezar"));
    EXPECT_THAT(SaveAndLoadManager::Instance().LoadAutoSaveSceneLowJsons().Get(), IsEmpty());
}

TEST_F(ProjectSelectorTest, ASlowDeviceDelaysTheOfferOfAnUnsavedHomeButTakesNothingAway) {
    struct : engine::Visit {
        bool knowsOthers = false;
        std::function<void()> tell;
        std::string Name() override { return "next"; }
        bool KnowsOthers() override { return knowsOthers; }
        void Refresh(double patience, std::function<void()> onDone) override {
            patience == SHORT_PATIENCE ? onDone() : void(tell = std::move(onDone));
        }
    } visit;
    const auto tell = [&](bool isKnown) {
        visit.knowsOthers = isKnown;
        visit.tell();
        application->Seconds(0.5);
    };
    LeaveUnsaved();
    engine::Visit::current = &visit;
    UIEvents::Trigger_PopupKillAll();
    UIEvents::Trigger_PopupOpen(PopupType::PROJECT_SELECTOR, "", "", {});
    application->Seconds(0.5);
    EXPECT_FALSE(user->CanUse("Continuar Guardado automático"));
    tell(true);
    user->Tap("Continuar Guardado automático");
    application->Seconds(0.5);
    tell(false);
    user->Tap("Reintentar");
    application->Seconds(0.5);
    tell(true);
    WaitFor([] { return !Rooms().empty(); });
    engine::Visit::current = nullptr;
}

TEST_F(ProjectSelectorTest, WhoDiscardsChangesKeepsTheProjectItself) {
    user->Tap("Crear");
    WaitFor([] { return !Rooms().empty() && !Loading::isCovering; });
    SaveAndLoadManager::Instance().TrySaveSceneNoPopup("Terraza", false);
    WaitFor([] { return !CurrentProject::Instance().projectHasChanges; });
    CurrentProject::Instance().projectHasChanges = true;
    SaveAndLoadManager::Instance().AutoSaveScene();
    SaveAndLoadManager::Instance().StartNewProject();
    UIEvents::Trigger_PopupOpen(PopupType::PROJECT_SELECTOR, "", "", {});
    application->Frames(2);
    EXPECT_TRUE(user->Sees("Terraza · " + engine::WriteDate(engine::LocalTime(), "dd/MM/yyyy - ")));
    EXPECT_TRUE(user->Sees("Solo están en este navegador")) << "the changes; the project is in the cloud";
    user->Tap("Descartar Guardado automático: Terraza");
    application->Seconds(0.2);
    EXPECT_TRUE(user->Sees("¿Descartar los cambios sin guardar de Terraza?"));
    user->Tap("Descartar");
    application->Seconds(0.5);
    EXPECT_FALSE(user->Sees("Tienes cambios sin guardar"));
    EXPECT_THAT(Deleted(), IsEmpty());
}

TEST_F(ProjectSelectorTest, ADamagedCopySaysSoAndCanBeDiscarded) {
    LeaveUnsaved();
    for (const std::string& file : application->storage.List(engine::Folder::Persistent, "autosaved")) {
        if (file.ends_with(".home")) application->storage.Write(engine::Folder::Persistent, file, {1, 2});
    }
    user->Tap("Continuar Guardado automático");
    application->Seconds(0.5);
    EXPECT_TRUE(user->Sees("La copia de este dispositivo está dañada"));
    user->Tap("Descartar la copia");
    WaitForList();
    EXPECT_THAT(SaveAndLoadManager::Instance().LoadAutoSaveSceneLowJsons().Get(), IsEmpty());
    EXPECT_TRUE(user->CanUse("Buscar"));
}

TEST_F(ProjectSelectorTest, AListThatDoesNotComeCanBeAskedForAgain) {
    Answer("typeFilter=scenelow", 500);
    user->Tap("Mis proyectos");
    WaitFor([this] { return user->Sees("No se ha podido cargar la lista de proyectos."); });
    Answer("typeFilter=scenelow", 200, "[]");
    user->Tap("Reintentar");
    WaitFor([this] { return user->Sees("Todavía no tienes proyectos"); });
}

TEST_F(ProjectSelectorTest, ShowsTheDemoHomeAmongTheExamples) {
    user->Tap("Proyectos de ejemplo");
    WaitForList();
    EXPECT_EQ(Names().size(), 1u);
    EXPECT_FALSE(user->CanUse("Borrar " + Names()[0])) << "it belongs to nobody";
}

TEST_F(ProjectSelectorTest, OpensOnThePageThatItsArgumentsName) {
    const std::pair<Options, const char*> cases[]{
        {{}, "Empieza un proyecto"},
        {{"", "", true}, "Mis proyectos"},
        {{"", "", false, true, true}, "Proyectos de ejemplo"},
        {{"", "", false, true, false, true}, "Código del proyecto"},
        {{"", "", false, false, false, false, true}, "Mías"},
    };
    for (const auto& [options, seen] : cases) {
        UIEvents::Trigger_PopupKillAll();
        UIEvents::Trigger_PopupOpen(PopupType::PROJECT_SELECTOR, "", "", options);
        WaitForList();
        EXPECT_TRUE(user->Sees(seen) || user->CanUse(seen)) << seen;
        EXPECT_TRUE(user->CanUse("Cerrar y volver al proyecto"));
    }
    user->PressKey("Escape");
    EXPECT_FALSE(PopupManager::isAnyPopupOpened);
}

TEST_F(ProjectSelectorTest, AsksForNoPictureThatScrollsPast) {
    std::string records;
    for (int i = 0; i < 500; ++i) {
        records += fmt::format(R"({0}{{"_id": "{1}", "name": "{1}", "type": "scenelow", "author": "{2}",
            "thumbnailId": "{1}", "jobId": "{1}", "renderId": "1", "userPerformedId": "{2}",
            "endTimeString": "2026/12/01 10:00:00"}})",
                               i ? "," : "", i, Session::m_userId);
    }
    Answer("typeFilter=", 200, "[" + records + "]");
    for (const auto& [list, pictures] :
         {std::pair("Mis proyectos", "GET assets/"), std::pair("Mis imágenes", "GET jobs/")}) {
        user->Tap(list);
        WaitForList();
        application->Seconds(1);
        asked.clear();
        auto& scroll = *engine::Scene::Find<engine::RowList>()->Get<engine::ScrollView>();
        for (int i = 0; i <= 100; ++i) {
            scroll.SetOffset({0, 400.0f * static_cast<float>(i)});
            application->Frames(1);
        }
        application->Seconds(2);
        std::set<std::string> ids;
        for (const std::string& one : asked) {
            const size_t start = std::string(pictures).size();
            if (one.starts_with(pictures)) ids.insert(one.substr(start, one.find('/', start) - start));
        }
        const auto shown = Names();
        EXPECT_THAT(ids, IsSupersetOf(shown)) << list;
        EXPECT_LE(ids.size(), 2 * shown.size()) << list << ": at its beginning and at its end";
    }
}

class SceneButtonTest : public ClientTest {
protected:
    SceneButtonTest() {
        SceneButton::Build(engine::Canvas::Make("Projects"));
        const engine::Bytes picture = engine::Texture::FromColor(engine::Color::White())->EncodePng();
        network.respond = [picture](const engine::HttpRequest&) {
            return TestNetwork::Answer(200, {picture.begin(), picture.end()});
        };
    }
};

TEST_F(SceneButtonTest, FetchesThePictureOfEachVersionOnce) {
    for (const auto& [version, fetched] : std::vector<std::pair<std::string, size_t>>{
             {"1", 1}, {"1", 1}, {"2", 2}, {"1", 2}, {"", 3}, {"", 3}}) {
        engine::Scene::Find<SceneButton>()->SetSceneButtonJson(
            std::make_shared<SceneLowJSon>(SceneLowJSon{.thumbnailId = "picture", .version = version}));
        Seconds(0.3);
        EXPECT_EQ(network.sent.size(), fetched) << version;
        MemoryUsage::Instance().ReleaseUnusedResourcesFromMemory(true);  // as another project does
    }
}

TEST_F(SceneButtonTest, TellsWhenAProjectWasSavedAndWhenItWasMade) {
    const auto texts = [](const SceneLowJSon& project) {
        engine::Scene::Find<SceneButton>()->SetSceneButtonJson(std::make_shared<SceneLowJSon>(project));
        std::string all;
        for (const auto* label : engine::Scene::Find<SceneButton>()->Owner().GetAllBelow<engine::Label>())
            all += label->Text() + "|";
        return all;
    };
    const auto date = [](std::time_t time) {
        return engine::WriteDate(engine::LocalTime(time), "dd/MM/yyyy - HH:mm");
    };
    EXPECT_EQ(texts({.name = "Ático", .createTimestamp = "1000000", .updateTimestamp = "90000000"}),
              "Ático|" + date(90000000) + "|" + date(1000000) + "|");
    EXPECT_EQ(texts({.name = "Ático", .createTimestamp = "1000000"}), "Ático|" + date(1000000) + "|");
}

TEST_F(SceneButtonTest, NeverShowsThePictureOfAnEarlierProject) {
    SceneButton& tile = *engine::Scene::Find<SceneButton>();
    const auto showsPicture = [&](const char* thumbnail) {
        tile.SetSceneButtonJson(std::make_shared<SceneLowJSon>(SceneLowJSon{.thumbnailId = thumbnail}));
        Seconds(0.3);
        const auto images = tile.Owner().GetAllBelow<engine::Image>();
        return std::any_of(images.begin(), images.end(), [](auto* image) { return image->GetSprite(); });
    };
    tile.SetSceneButtonJson(std::make_shared<SceneLowJSon>(SceneLowJSon{.thumbnailId = "first"}));
    EXPECT_FALSE(showsPicture(""));
    EXPECT_TRUE(showsPicture("second"));
}

}  // namespace
}  // namespace app
