// Projects on their way into the cloud and back, with everything that can go wrong there.
#include <gmock/gmock.h>

#include <bit>

#include "app/commands/job_manager.h"
#include "app/core/session.h"
#include "app/editing/edition_manager.h"
#include "app/editing/picking/picker_mode.h"
#include "app/home/rooms/location.h"
#include "app/net/test_client.h"
#include "app/projects/project_scene_loader.h"
#include "app/projects/test_saving.h"
#include "app/ui/loading.h"
#include "app/view/home_picture.h"
#include "app/view/light/daylight.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/scenery.h"
#include "cloud/database.h"
#include "cloud/secrets.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/shown_picture.h"

namespace app {
namespace {

using testing::IsEmpty;

// --- Saving and opening ---

TEST_F(SavingTest, AsksForANameOnceAndOpensAgain) {
    BuildRoom();
    EXPECT_FALSE(Projects().CanUserSaveThisProject());
    SaveAs("Ático");
    EXPECT_FALSE(CurrentProject::Instance().projectHasChanges);
    EXPECT_TRUE(Projects().CanUserSaveThisProject());
    BuildRoom();
    Save();
    EXPECT_FALSE(CurrentProject::Instance().projectHasChanges);
    EXPECT_THAT(Names(), testing::Contains("Ático").Times(1));

    OpenBrowser();
    EXPECT_EQ(Rooms(), 0);
    Open("Ático");
    EXPECT_EQ(Rooms(), 2);
    EXPECT_FALSE(CurrentProject::Instance().projectHasChanges);
    EXPECT_FALSE(Stored().back().thumbnailId.empty());

    // A copy leaves the project as it is.
    BuildRoom();
    SaveAs("Ático 2");
    Open("Ático");
    EXPECT_EQ(Rooms(), 2);
    Open("Ático 2");
    EXPECT_EQ(Rooms(), 3);
    EXPECT_TRUE(JobManager::Instance()->GetUndoActions().empty()) << "of the home before";
}

TEST_F(SavingTest, AHomeWithABlankNameIsFoundInTheList) {
    BuildRoom();
    SaveAs("  ");
    EXPECT_THAT(Names(), testing::Contains("Proyecto nuevo"));
}

TEST_F(SavingTest, AHomeIsSavedUnderANameFromADocument) {
    BuildRoom();
    SaveAs("Casa\vde la\x02 playa");  // a line and a hyphen there
    EXPECT_THAT(Names(), testing::Contains("Casa de la  playa"));
}

TEST_F(SavingTest, OnlyRefusingANameGoesOnWithoutSaving) {
    BuildRoom();
    int refused = 0;
    const auto ask = [&](const char* button) {
        Projects().TrySaveScene({.OnCancelClicked = [&] { ++refused; }});
        user->Frames(2);
        button ? user->Tap(button) : user->PressKey("Escape");
        user->Frames(2);
        EXPECT_FALSE(user->Sees("Nombre del proyecto"));
    };
    ask(nullptr);
    EXPECT_EQ(refused, 0);
    ask("No guardar");
    EXPECT_EQ(refused, 1);
    EXPECT_TRUE(CurrentProject::Instance().projectHasChanges);
}

TEST_F(SavingTest, WhoLeavesAHomeWithoutANameAnswersOneQuestion) {
    BuildRoom();
    const auto leave = [this] {
        user->Tap("Menú");
        user->Frames(2);
        user->Tap("Abrir proyecto");
        user->Frames(2);
        EXPECT_TRUE(user->Sees("¿Guardar el proyecto antes de abrir otro?"));
    };
    leave();
    user->Type("Nombre del proyecto", "Palomar");
    user->Tap("Guardar");
    WaitForCloud();
    EXPECT_TRUE(user->CanUse("Abrir Palomar"));

    Projects().StartNewProject();
    UIEvents::Trigger_PopupKillAll();
    BuildRoom();
    leave();
    user->Tap("No guardar");
    user->Frames(2);
    EXPECT_TRUE(user->CanUse("Mis proyectos"));
}

TEST_F(SavingTest, ColleaguesSaveTheSameProject) {
    BuildRoom();
    SaveAs("Nuestra");
    cloud::Database(options.data / "cloud.db")
        .Change(
            "INSERT INTO accounts (email, name, last_name, team, password) "
            "SELECT ?, '', '', team, ? FROM accounts WHERE email = ?",
            {"colega@zelmora.local", cloud::HashPassword("correcthorse", 1), options.demoEmail});
    visitor = {"colega@zelmora.local", "correcthorse"};
    OpenBrowser();
    Open("Nuestra");
    BuildRoom();
    Save();
    EXPECT_FALSE(CurrentProject::Instance().projectHasChanges);
    EXPECT_EQ(RoomsInFile("Nuestra"), 2u);
}

TEST_F(SavingTest, WhatOnlySomebodyElseMayChangeIsSavedAsACopy) {
    BuildRoom();
    SaveAs("Ajena", {.shared = true});
    cloud::Database database(options.data / "cloud.db");
    database.Change(
        "INSERT INTO accounts (email, name, last_name, team, password) VALUES (?, '', '', '', '')",
        {"otra@zelmora.local"});
    database.Change("UPDATE assets SET author = (SELECT MAX(id) FROM accounts) WHERE id = ?",
                    {std::string(Find("Ajena")._id)});
    BuildRoom();
    Save();
    EXPECT_TRUE(user->Sees("Este proyecto es de otra persona"));
    EXPECT_TRUE(CurrentProject::Instance().projectHasChanges);
    user->Tap("Guardar una copia");
    user->Frames(2);
    user->Type("Nombre del proyecto", "Mía");
    user->Tap("Guardar");
    WaitForCloud();
    EXPECT_EQ(RoomsInFile("Mía"), 2u);
    EXPECT_FALSE(CurrentProject::Instance().projectHasChanges);
}

TEST_F(SavingTest, WhoSharesTheHomeOfSomebodyElseSharesACopy) {
    BuildRoom();
    SaveAs("Muestra");
    auto demo = std::make_shared<SceneLowJSon>(Find("Muestra"));
    demo->type = WebApi::m_demoScene;
    demo->author = "somebody else";
    Open(demo, FileOf(*demo));
    WaitForCloud();
    user->Tap("Compartir");
    user->Frames(2);
    user->Type("Nombre del proyecto", "Mi muestra");
    user->Tap("Guardar");
    WaitForCloud();
    EXPECT_TRUE(user->Sees("Copia el código para compartirlo"));
    EXPECT_EQ(Find("Mi muestra").shared, 1);
}

TEST_F(SavingTest, WhoLeavesAnEditedExampleMaySaveItAsTheirOwn) {
    BuildRoom();
    SaveAs("Ejemplo");
    auto demo = std::make_shared<SceneLowJSon>(Find("Ejemplo"));
    demo->type = WebApi::m_demoScene;
    demo->author = "somebody else";
    Open(demo, FileOf(*demo));
    BuildRoom();
    for (const char* button : {"Menú", "Abrir proyecto"}) {
        user->Tap(button);
        user->Frames(2);
    }
    EXPECT_TRUE(user->Sees("Nombre del proyecto"));
}

TEST_F(SavingTest, ADamagedFileNeverBecomesTheOpenProject) {
    BuildRoom();
    SaveAs("Casa");
    BuildRoom();
    auto damaged = std::make_shared<SceneLowJSon>();
    damaged->_id = damaged->name = "damaged";
    for (const engine::Bytes& file : {engine::Bytes(), engine::Bytes{1, 2, 3}}) {
        Open(damaged, file);
        user->Frames(2);
        EXPECT_TRUE(user->Sees("no se puede abrir"));
        EXPECT_FALSE(user->Sees("%"));
        UIEvents::Trigger_PopupKillAll();
    }
    EXPECT_EQ(Rooms(), 2);
    EXPECT_TRUE(CurrentProject::Instance().projectHasChanges);
    WaitForCloud();  // the project selector has come back, with its list
    Save();
    Open("Casa");
    EXPECT_EQ(Rooms(), 2);
}

// --- A cloud that dies on the way ---

TEST_F(SavingTest, ACutSaveKeepsTheOldVersionAndCanBeRepeated) {
    BuildRoom();
    SaveAs("Piso");
    size_t stored = 1;
    constexpr int STEPS = 5;  // the version, the picture's record and file, the project's record and file
    for (const bool arrives : {false, true}) {
        for (int step = 0; step < STEPS; ++step) {
            SCOPED_TRACE(testing::Message() << "step " << step << (arrives ? ", without an answer" : ""));
            application->Seconds(3);  // until the hint of the last time is gone
            BuildRoom();
            KillCloud(step, arrives);
            Save();
            EXPECT_TRUE(user->Sees("No se ha guardado"));
            user->Tap("Aceptar");
            EXPECT_TRUE(CurrentProject::Instance().projectHasChanges);
            RestartCloud();
            const bool wasLast = arrives && step == STEPS - 1;
            EXPECT_EQ(RoomsInFile("Piso"), wasLast ? Rooms() : stored);
            Save();
            EXPECT_FALSE(CurrentProject::Instance().projectHasChanges);
            EXPECT_TRUE(user->Sees("Tu proyecto está guardado"));
            EXPECT_EQ(RoomsInFile("Piso"), stored = Rooms());
        }
    }
}

TEST_F(SavingTest, ACutFirstSaveLeavesNothingThatCantBeOpened) {
    for (int step = 0; step < 4; ++step) {
        SCOPED_TRACE(step);
        Projects().StartNewProject();
        BuildRoom();
        const std::string name = "Estreno " + std::to_string(step);
        KillCloud(step, true);
        SaveAs(name);
        user->Tap("Aceptar");
        RestartCloud();
        EXPECT_THAT(Names(), testing::Contains(name).Times(step == 3));
        Save();
        EXPECT_FALSE(CurrentProject::Instance().projectHasChanges);
        EXPECT_THAT(Names(), testing::Contains(name).Times(1));
        EXPECT_EQ(RoomsInFile(name), 1);
    }
}

// Whatever becomes of a save: the next one doesn't go into the project before.
TEST_F(SavingTest, AChosenNameHoldsUntilPeopleChooseAnother) {
    BuildRoom();
    std::string before = "Granja";
    SaveAs(before);
    for (const bool pageCloses : {false, true}) {
        for (int step = 0; step < 4;
             ++step) {  // the picture's record and file, the project's record and file
            const std::string name = before + std::to_string(step);
            SCOPED_TRACE(name);
            BuildRoom();
            KillCloud(step);
            SaveAs(name);
            EXPECT_TRUE(user->Sees("No se ha guardado"));
            user->Tap("Aceptar");
            RestartCloud();
            if (pageCloses) {
                OpenBrowser();
                OpenCopy(Copies().at(0));
            }
            EXPECT_EQ(CurrentProject::Instance().GetProjectName(), name);
            Save();
            EXPECT_EQ(RoomsInFile(name), Rooms());
            EXPECT_EQ(RoomsInFile(before), Rooms() - 1);
            EXPECT_THAT(Names(), testing::Contains(name).Times(1));
            before = name;
        }
    }
}

TEST_F(SavingTest, TwoWindowsDontOverwriteEachOther) {
    BuildRoom();
    SaveAs("Oficina");
    const auto saveAndAnswer = [&](const char* button) {
        BuildRoom();
        SaveElsewhere("Oficina");
        Save();
        EXPECT_TRUE(user->Sees("se ha guardado en otro sitio"));
        EXPECT_TRUE(CurrentProject::Instance().projectHasChanges);
        button ? user->Tap(button) : user->PressKey("Escape");
        WaitForCloud();
    };
    saveAndAnswer(nullptr);
    EXPECT_TRUE(CurrentProject::Instance().projectHasChanges);
    EXPECT_EQ(FileOf(Find("Oficina")), (engine::Bytes{1, 2, 3}));
    EXPECT_EQ(FileOf(Find("Oficina").thumbnailId), (engine::Bytes{4, 5, 6}));
    saveAndAnswer("Sustituir");
    EXPECT_FALSE(CurrentProject::Instance().projectHasChanges);
    EXPECT_EQ(RoomsInFile("Oficina"), 3u);
    saveAndAnswer("Guardar una copia");
    user->Type("Nombre del proyecto", "Oficina mía");
    user->Tap("Guardar");
    WaitForCloud();
    EXPECT_EQ(RoomsInFile("Oficina mía"), 4u);
    EXPECT_EQ(FileOf(Find("Oficina")), (engine::Bytes{1, 2, 3}));
}

TEST_F(SavingTest, AProjectIsOpenedAsItIsByThenWhateverTheListSays) {
    BuildRoom();
    SaveAs("Molino");
    const auto listed = std::make_shared<SceneLowJSon>(Find("Molino"));
    BuildRoom();
    Save();
    const auto opened = ProjectSceneLoader::LoadFile(listed);
    EXPECT_TRUE(application->Until([&] { return !opened.IsPending(); }));
    Open(opened.Get().record, opened.Get().file);
    BuildRoom();
    Save();
    EXPECT_FALSE(user->Sees("se ha guardado en otro sitio"));
    EXPECT_EQ(RoomsInFile("Molino"), 3u);
}

TEST_F(SavingTest, WhoReplacesAVersionReplacesNoLaterOne) {
    BuildRoom();
    SaveAs("Torre");
    const auto isAsked = [this] {
        Save();
        return user->Sees("se ha guardado en otro sitio");
    };
    const auto replace = [&] {
        user->Tap("Sustituir");
        WaitForCloud();
    };
    BuildRoom();
    SaveElsewhere("Torre");
    EXPECT_TRUE(isAsked());
    KillCloud(4);  // the service has accepted the record, and waits for its file
    replace();
    user->Tap("Aceptar");
    RestartCloud();
    SaveElsewhere("Torre");
    EXPECT_TRUE(isAsked());
    user->PressKey("Escape");
    OpenBrowser();
    OpenCopy(Copies().at(0));
    EXPECT_TRUE(isAsked());

    // The other window saves between record and file.
    application->network.intercept = [id = std::string(Find("Torre")._id),
                                      files = 0](const engine::HttpRequest& request) mutable {
        const bool isFile = request.url.find("/uploads/") != std::string::npos;
        if (isFile && ++files == 2) SaveAtOnce(id);  // after the picture's
        return std::optional<engine::HttpAnswer>();
    };
    replace();
    EXPECT_TRUE(user->Sees("se ha guardado en otro sitio"));
    EXPECT_EQ(FileOf(Find("Torre")), (engine::Bytes{7}));
}

TEST_F(SavingTest, WhatWasDeletedElsewhereIsStoredAnew) {
    BuildRoom();
    SaveAs("Garaje");
    bool isDeleted = false;
    WebApi::Instance()->DeleteAssetById(Find("Garaje")._id, [&](bool isDone) { isDeleted = isDone; });
    EXPECT_TRUE(application->Until([&] { return isDeleted; }));
    BuildRoom();
    Save();
    EXPECT_EQ(RoomsInFile("Garaje"), 2u);
}

TEST_F(SavingTest, TheOpenHomeOutlivesItsProject) {
    BuildRoom();
    SaveAs("Cuadra");
    Projects().DeleteSceneReferenceIfItsOpened("another one");
    EXPECT_FALSE(CurrentProject::Instance().projectHasChanges);
    Projects().DeleteSceneReferenceIfItsOpened(Find("Cuadra")._id);
    EXPECT_TRUE(CurrentProject::Instance().projectHasChanges) << "whoever leaves it is asked";
    EXPECT_FALSE(Projects().CanUserSaveThisProject()) << "it needs a name again";
}

TEST_F(SavingTest, NobodySelectsWhatIsNotDrawnYet) {
    BuildRoom();
    SaveAs("Nave");
    bool isPictureDue = true;
    engine::ShownPicture::isDue = [&] { return isPictureDue; };
    Open("Nave");
    const auto selected = [] { return EditionManager::Instance()->m_pickerMode->GetSelectedEntity(); };
    const auto tapRoom = [this] {
        application->Seconds(2);
        user->TapAt(application->display.shape.size / 2);
        application->Frames(2);
    };
    tapRoom();
    EXPECT_FALSE(selected());
    user->Tap("Menú");
    user->Frames(2);
    EXPECT_TRUE(user->CanUse("Abrir proyecto")) << "who doesn't want to wait leaves";
    user->PressKey("Escape");

    isPictureDue = false;
    tapRoom();
    EXPECT_TRUE(selected());
    engine::ShownPicture::isDue = [] { return false; };
}

TEST_F(SavingTest, AHomeIsSavedBehindOtherPages) {
    BuildRoom();
    engine::ShownPicture::isDue = [] { return true; };  // browsers draw nothing there
    SaveAs("Faro");
    engine::ShownPicture::isDue = [] { return false; };
    EXPECT_EQ(RoomsInFile("Faro"), 1u);
}

TEST_F(SavingTest, TheServiceLearnsHowLargeProjectsAre) {
    BuildRoom();
    SaveAs("Azotea");
    const SceneLowJSon project = Find("Azotea");
    const std::string size = std::to_string(FileOf(project).size());
    Open("Azotea");
    for (const char* action : {"saveProject", "openProject"}) {
        SCOPED_TRACE(action);
        ASSERT_TRUE(application->Until([&] { return reported.contains(action); }));
        EXPECT_EQ(reported[action]["projectId"], std::string(project._id));
        EXPECT_EQ(reported[action]["size"], size);
        EXPECT_EQ(reported[action]["totalObjects"], "0");
    }

    application->network.intercept = [this](const engine::HttpRequest& request) {
        return request.url.ends_with("/fileInfo") ? TestNetwork::Answer(500, "") : Meddle(request);
    };
    reported.clear();
    Save();
    EXPECT_TRUE(application->Until([&] { return reported.contains("saveProject"); })) << "of an unknown size";
}

// --- The readable copy ---

TEST_F(SavingTest, TheReadableCopyIsOfTheHomeThatWasSaved) {
    const auto rooms = [this] {
        int count = 0;
        for (const auto& node : readableCopy["sceneTree"]["root"]["children"])
            count += node["name"].get<std::string>().starts_with("Room");
        return count;
    };
    BuildRoom();
    BuildRoom();
    SaveAs("Loft", {.actionType = ActionType::newProject});
    Projects().StartNewProject();  // before it can be sent
    BuildRoom();
    EXPECT_TRUE(application->Until([&] { return !readableCopy.is_null(); }));
    EXPECT_EQ(readableCopy["sceneLowJson"]["name"], "Loft");
    EXPECT_EQ(readableCopy["sceneLowJson"]["_id"], Find("Loft")._id);
    EXPECT_EQ(rooms(), 2);

    SaveAs("Bajo", {.actionType = ActionType::logout});
    EXPECT_EQ(readableCopy["sceneLowJson"]["name"], "Bajo") << "after the sign-out it is too late";
    EXPECT_EQ(rooms(), 1);
}

TEST_F(SavingTest, WithoutItsReadableCopyAProjectIsSavedAllTheSame) {
    BuildRoom();
    SaveAs("Estudio 2");
    for (const int step : {5, 6}) {  // its address, the copy
        for (const bool arrives : {false, true}) {
            SCOPED_TRACE(testing::Message() << "step " << step << (arrives ? ", without an answer" : ""));
            BuildRoom();
            KillCloud(step, arrives);
            Save();
            EXPECT_TRUE(application->Until([] { return !server; }));
            application->Seconds(30);
            EXPECT_FALSE(user->Sees("Error")) << "nobody is told";
            EXPECT_FALSE(user->Sees("%"));
            EXPECT_FALSE(CurrentProject::Instance().projectHasChanges);
            RestartCloud();
            EXPECT_EQ(RoomsInFile("Estudio 2"), Rooms());
        }
    }
}

TEST_F(SavingTest, ThePictureLeavesTheViewAsItIs) {
    BuildRoom();
    auto& camera = *engine::Camera::Main();
    camera.SetOrthographicSize(7);
    for (const bool isPlan : {true, false}) {
        camera.SetOrthographic(isPlan);
        const engine::Matrix4 place = camera.Pose().World(), lens = camera.Projection();
        EXPECT_FALSE(TakeHomePicture(325, 190).empty());
        EXPECT_EQ(camera.Pose().World(), place);
        EXPECT_EQ(camera.Projection(), lens);
    }
}

TEST_F(SavingTest, ThePictureOfANightIsTakenByDay) {
    BuildRoom();
    engine::Camera::Main()->SetOrthographic(false);
    auto& sun = *Scenery::Instance().m_dirLightController;
    sun.SetLightMode(LightMode::night);
    application->Frames();
    const auto seen = [&](LightMode mode) {
        return testing::Contains(std::bit_cast<uint32_t>(Daylight::Of(mode).outsideExposure));
    };
    EXPECT_FALSE(TakeHomePicture(325, 190).empty());
    EXPECT_THAT(application->display.scene, seen(LightMode::sunny));
    application->Frames();
    EXPECT_THAT(application->display.scene, seen(LightMode::night));
    EXPECT_EQ(sun.GetLightMode(), LightMode::night);
}

TEST_F(SavingTest, ThePictureShowsTheHomeWithNothingSelected) {
    BuildRoom();
    application->Seconds(1);  // the camera goes there
    PickerMode& picker = *EditionManager::Instance()->m_pickerMode;
    picker.Pick(WorldManager::Instance()->hierarchyIterator->GetLocations().ToList().front()->Owner());
    ASSERT_TRUE(picker.GetSelectedEntity());
    SaveAs("Piso");
    EXPECT_FALSE(picker.GetSelectedEntity());
}

TEST_F(SavingTest, WhoseSpaceIsFullReadsWhatToDo) {
    BuildRoom();
    application->network.intercept = [](const engine::HttpRequest& request) {
        const bool isStored = request.url.find("/assets?creation=") != std::string::npos;
        return isStored ? std::optional(TestNetwork::Answer(507, "{}")) : std::nullopt;
    };
    SaveAs("Almacén");
    EXPECT_TRUE(user->Sees("elimina algún proyecto"));
    EXPECT_TRUE(CurrentProject::Instance().projectHasChanges);
}

// --- Leaving ---

TEST_F(SavingTest, SignsOutOnlyWhenEverythingIsSaved) {
    BuildRoom();
    SaveAs("Trastero");
    BuildRoom();
    KillCloud(0);
    Save({.actionType = ActionType::logout});
    EXPECT_TRUE(user->Sees("No se ha guardado"));
    user->Tap("Aceptar");
    EXPECT_EQ(Rooms(), 2u);
    EXPECT_TRUE(CurrentProject::Instance().projectHasChanges);
    EXPECT_TRUE(CredentialsData::Remembered());

    RestartCloud();
    Save({.actionType = ActionType::logout});
    EXPECT_TRUE(application->Until([&] { return user->Sees("Contraseña"); }));
    EXPECT_EQ(Rooms(), 0u);
    EXPECT_FALSE(CredentialsData::Remembered());
    OpenBrowser();
    EXPECT_EQ(RoomsInFile("Trastero"), 2u);
    EXPECT_TRUE(Find("Trastero").thumbnailId.empty());
}

TEST_F(SavingTest, AnExpiredSignInKeepsTheHome) {
    BuildRoom();
    SaveAs("Estudio");
    BuildRoom();
    Session::m_token = "old";
    Projects().TrySaveScene({});
    EXPECT_TRUE(application->Until([&] { return user->CanUse("Iniciar sesión"); }));
    user->Tap("Iniciar sesión");
    user->Frames(2);
    EXPECT_TRUE(CurrentProject::Instance().projectHasChanges);
    EXPECT_THAT(Copies(), IsEmpty()) << "whoever signs in next may be somebody else";
    const auto copies = [this] { return application->storage.List(engine::Folder::Persistent, "autosaved"); };
    const auto kept = copies();
    user->Tap("Regístrate");
    user->Frames(2);
    user->Tap("Ya tengo cuenta");
    user->Frames(2);
    EXPECT_EQ(copies(), kept) << "it is kept already";

    user->Type("E-mail", cloud::Options().demoEmail);
    user->Type("Contraseña", cloud::Options().demoPassword);
    user->Tap("Entrar");
    EXPECT_TRUE(
        application->Until([&] { return user->CanUse("Continuar Guardado automático: Estudio"); }, 30));
    EXPECT_EQ(Rooms(), 0u) << "whoever signs in may be somebody else";
    user->Tap("Mis proyectos");
    EXPECT_TRUE(application->Until([&] { return user->CanUse("Abrir Guardado automático: Estudio"); }));
}

// Nobody can ask the cloud then whether it still has the project.
TEST_F(SavingTest, AnExpiredSignInKeepsAnUnchangedHomeToo) {
    BuildRoom();
    SaveAs("Cabaña");
    bool isDeleted = false;
    WebApi::Instance()->DeleteAssetById(Find("Cabaña")._id, [&](bool isDone) { isDeleted = isDone; });
    EXPECT_TRUE(application->Until([&] { return isDeleted; }));
    Session::m_token = "old";
    Projects().TrySaveScene({});
    SignInAgain();
    user->Tap("Descartar Guardado automático: Cabaña");
    user->Frames(2);
    EXPECT_FALSE(user->Sees("sigue en «Mis proyectos»"));
    user->Tap("Cancelar");
    user->Frames(2);
    user->Tap("Continuar Guardado automático: Cabaña");
    WaitForCloud();
    Save();
    EXPECT_EQ(RoomsInFile("Cabaña"), 1u);
}

TEST_F(SavingTest, WhoComesBackAfterAllHasGivenNothingUp) {
    BuildRoom();
    SaveAs("Cochera");
    BuildRoom();
    const auto leave = [this] {
        for (const char* button : {"Menú", "Abrir proyecto", "No guardar"}) {
            user->Tap(button);
            user->Frames(2);
        }
        WaitForCloud();
    };
    leave();
    user->Tap("Cerrar y volver al proyecto");
    Session::m_token = "old";
    Projects().TrySaveScene({});
    SignInAgain();
    user->Tap("Continuar Guardado automático: Cochera");
    WaitForCloud();
    EXPECT_EQ(Rooms(), 2u);

    leave();
    user->Tap("Abrir Cochera");
    WaitForCloud();
    EXPECT_EQ(Rooms(), 1u);
    OpenBrowser();
    EXPECT_THAT(Copies(), IsEmpty()) << "nobody wants it";
}

TEST_F(SavingTest, AHomeThatCantBeKeptWaitsUntilItsOwnerIsBack) {
    application->storage.Write(engine::Folder::Persistent, "autosaved",
                               {1});  // there is no room for a folder
    BuildRoom();
    Session::m_token = "old";
    Projects().TrySaveSceneNoPopup("Taller", false);
    EXPECT_TRUE(application->Until([&] { return user->CanUse("Iniciar sesión"); }));
    user->Tap("Iniciar sesión");
    application->Seconds(10);
    EXPECT_FALSE(user->Sees("no guarda copias")) << "nobody can save before they have signed in";
    SignIn();
    EXPECT_TRUE(application->Until([&] { return user->Sees("no guarda copias"); }));
    user->Tap("Aceptar");
    EXPECT_FALSE(user->CanUse("Nuevo proyecto"));
    EXPECT_EQ(Rooms(), 1u);
    EXPECT_TRUE(CurrentProject::Instance().projectHasChanges);

    const auto comeAsSomebodyElse = [this](const char* answer) {
        Session::m_userId += 1;
        Projects().GoOnAfterSignIn();
        user->Frames(2);
        EXPECT_TRUE(user->Sees("de otra cuenta"));
        user->Tap(answer);
        user->Frames(2);
    };
    application->network.held = "/logout";
    comeAsSomebodyElse("Iniciar sesión");
    EXPECT_FALSE(user->CanUse("Menú")) << "it is somebody else's home";
    application->network.held = {};
    SignIn();
    EXPECT_EQ(Rooms(), 1u);
    SaveAs("Taller");
    EXPECT_EQ(RoomsInFile("Taller"), 1u);

    BuildRoom();
    comeAsSomebodyElse("Descartar");
    EXPECT_EQ(Rooms(), 0u);
    EXPECT_TRUE(application->Until([&] { return user->CanUse("Nuevo proyecto"); }));

    UIEvents::Trigger_PopupKillAll();
    CurrentProject::Instance().projectHasChanges = true;
    Session::m_userId += 1;
    Projects().GoOnAfterSignIn();
    user->Frames(2);
    EXPECT_TRUE(user->CanUse("Nuevo proyecto")) << "an empty home needs no owner";
}

TEST_F(SavingTest, WhoSignsOutWithoutSavingLosesTheHomeOnlyOnceTheyAreOut) {
    BuildRoom();
    Projects().AutoSaveScene();
    const auto signOut = [this] {
        Projects().GoOn(ActionType::logout, Unsaved::GIVEN_UP);
        application->Seconds(10);
    };
    KillCloud(0);
    signOut();
    EXPECT_TRUE(user->Sees("La sesión sigue abierta"));
    RestartCloud();
    OpenBrowser();
    ASSERT_EQ(Copies().size(), 1u);

    OpenCopy(Copies()[0]);
    signOut();
    EXPECT_TRUE(user->Sees("Contraseña"));
    OpenBrowser();
    EXPECT_THAT(Copies(), IsEmpty());
}

TEST_F(SavingTest, WhatIsMadeUntilTheSignOutIsDoneIsKept) {
    BuildRoom();
    SaveAs("Galería");
    application->network.held = "/logout";
    Projects().GoOn(ActionType::logout, Unsaved::KEPT);
    application->network.intercept = [](const engine::HttpRequest& request) {
        const bool isList = request.url.find("typeFilter") != std::string::npos;
        return isList ? std::optional(engine::HttpAnswer()) : std::nullopt;
    };
    WebApi::Instance()->GetScenes(WebApi::m_scene, [](const auto&) {});
    application->Seconds(5);
    EXPECT_TRUE(Loading::isCovering) << "what else fails doesn't uncover the home";
    BuildRoom();
    application->network.held.clear();
    EXPECT_TRUE(application->Until([&] { return user->Sees("Contraseña"); }));
    OpenBrowser();
    ASSERT_EQ(Copies().size(), 1u);
    OpenCopy(Copies()[0]);
    EXPECT_EQ(Rooms(), 2u);
}

struct Next {
    ActionType action;
    std::vector<bool> flags;  // of the project selector, from the third option on
};

TEST_F(SavingTest, GoesWhereTheUserWasHeading) {
    BuildRoom();
    SaveAs("Buhardilla");
    std::vector<bool> flags;
    engine::Object listener;
    UIEvents::OnPopupOpen.Add(&listener, [&](PopupType type, auto&, auto&, const Options& options) {
        EXPECT_EQ(type, PopupType::PROJECT_SELECTOR);
        flags.clear();
        for (size_t i = 2; i < options.size(); ++i) flags.push_back(OptionAt<bool>(options, i));
    });
    for (const auto& [action, expected] :
         std::vector<Next>{{ActionType::newProject, {}},
                           {ActionType::loadProject, {true}},
                           {ActionType::demoProject, {false, true, true}},
                           {ActionType::loadProjectByCode, {false, true, false, true}},
                           {ActionType::renderGallery, {false, false, false, false, true}}}) {
        flags = {true, true};
        Save({.actionType = action});
        EXPECT_EQ(flags, expected);
        EXPECT_TRUE(application->Until([] { return !Loading::isCovering; })) << "its list is there";
        UIEvents::Trigger_PopupKillAll();
    }
    UIEvents::OnPopupOpen.RemoveAll(&listener);
    Save({.actionType = ActionType::openSharedCode, .shared = true});
    EXPECT_TRUE(user->Sees(Find("Buhardilla")._id));
    EXPECT_EQ(Find("Buhardilla").shared, 1);
    SaveAndLoadManager::Instance().TrySaveSceneNoPopup("", false);
    WaitForCloud();
    EXPECT_EQ(Find("Buhardilla").shared, 1) << "whoever orders a picture doesn't take back the code";
}

}  // namespace
}  // namespace app
