// Projects on their way into the cloud and back, with everything that can go wrong there.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/application.h"
#include "app/catalogue/records/object_json.h"
#include "app/commands/job_manager.h"
#include "app/commands/location_installation_job_command.h"
#include "app/commands/objects/object_3d_installation_job_command.h"
#include "app/core/session.h"
#include "app/home/current_project.h"
#include "app/home/records/scene_entity_data.h"
#include "app/home/world_manager.h"
#include "app/net/accounts/credentials.h"
#include "app/net/records/asset_data.h"
#include "app/net/records/scene_low_json.h"
#include "app/net/test_client.h"
#include "app/net/web_api.h"
#include "app/projects/project_file.h"
#include "app/projects/save_and_load_manager.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/pointer/scene_pointer.h"
#include "app/view/home_picture.h"
#include "cloud/database.h"
#include "cloud/server.h"
#include "engine/graphics/camera.h"
#include "engine/io/json.h"
#include "engine/io/record_json.h"
#include "engine/visit.h"
#include "headless/robot.h"

namespace app {
namespace {

using engine::HttpAnswer;
using engine::HttpRequest;
using testing::ElementsAre;
using testing::IsEmpty;

struct StoredProjects {
    std::vector<SceneLowJSon> scenesLowInfo;
    ZELMORA_RECORD(StoredProjects, scenesLowInfo)
};

class SavingTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        folder = std::make_unique<headless::TestFolder>();
        options.data = folder->path;
        options.passwordPasses = 1;
        server = std::make_unique<cloud::Server>(options);
        port = server->Start();
        home = "http://127.0.0.1:" + std::to_string(port);
    }
    static void TearDownTestSuite() {
        server.reset();
        folder.reset();
    }

    SavingTest() { OpenBrowser(); }

    // Another visit on the same device, signed in and with an empty editor. The one before ends without a
    // chance to do anything.
    void OpenBrowser() {
        CloseBrowser();
        application = std::make_unique<headless::Application>([] {}, device.path);
        CredentialsData{cloud::Options().demoEmail, cloud::Options().demoPassword}.Remember();
        application->network.home = home;
        bool isReady = false;
        engine::Object listener;
        UIEvents::OnPopupOpen.Add(&listener, [&](PopupType type, auto&, auto&, auto&) {
            isReady |= type == PopupType::PROJECT_SELECTOR;
        });
        app::Start();
        user = std::make_unique<headless::Robot>(*application);
        EXPECT_TRUE(application->Until([&] { return isReady; }, 30));
        UIEvents::Trigger_PopupKillAll();
        Projects().StartNewProject();
        application->network.intercept = [this](const HttpRequest& request) { return Meddle(request); };
    }
    void CloseBrowser() {
        user.reset();
        application.reset();
    }

    // --- The cloud dies on the way ---

    // Before it gets the request with this number; with `arrives`, before it has answered that one.
    void KillCloud(int request, bool arrives = false) {
        deadline = request;
        this->arrives = arrives;
    }
    void RestartCloud() {
        deadline.reset();
        if (server) return;
        server = std::make_unique<cloud::Server>(options);
        ASSERT_EQ(server->Start(port), port);
    }
    std::optional<HttpAnswer> Meddle(const HttpRequest& request) {
        const std::string body(request.body.begin(), request.body.end());
        if (body.starts_with(R"({"sceneLowJson":)")) readableCopy = engine::ParseJson(body).value;
        if (request.url.ends_with("/loggings")) {
            const engine::Json about = engine::ParseJson(body).value["dataProject"];
            if (about["size"] != "") reported[about["action"]] = about;
        }
        if (!deadline || (*deadline)-- != 0) return std::nullopt;
        if (arrives) {
            headless::Network other;
            other.home = home;
            other.Send(request, [](auto) {}, {});
            other.Deliver();
        }
        server.reset();
        return HttpAnswer();
    }
    std::optional<int> deadline;
    bool arrives = false;
    engine::Json readableCopy;                     // the last one that was sent
    std::map<std::string, engine::Json> reported;  // of projects, by what was done with them

    // --- What people do ---

    static SaveAndLoadManager& Projects() { return SaveAndLoadManager::Instance(); }
    static size_t Rooms() {
        return static_cast<size_t>(WorldManager::Instance()->hierarchyIterator->GetLocationCount());
    }

    void BuildRoom() {
        const size_t rooms = Rooms();
        const float x = 10.0f * static_cast<float>(rooms);
        LocationInstallationJobCommand::CreateLocationFromData(
            {{x, 0, 3}, {x + 4, 0, 3}, {x + 4, 0, 0}, {x, 0, 0}});
        EXPECT_TRUE(application->Until([&] { return Rooms() == rooms + 1; }));
        EXPECT_TRUE(CurrentProject::Instance().projectHasChanges);
    }
    void SaveAs(const std::string& name, SaveRequest request = {}) {
        request.overRideName = true;
        Projects().TrySaveScene(request);
        user->Frames(2);
        user->Type("Nombre del proyecto", name);
        user->Tap("Guardar");
        WaitForCloud();
    }
    void Save(const SaveRequest& request = {}) {
        Projects().TrySaveScene(request);
        WaitForCloud();
    }
    void WaitForCloud() {
        user->Frames(2);
        EXPECT_TRUE(application->Until([&] { return !user->Sees("%"); }, 60));
        user->Frames(2);
    }

    void SaveElsewhere(const std::string& name) {
        std::string problem = "none yet";
        bool isPictureStored = false;
        WebApi::Instance()->PostScene(std::make_shared<SceneLowJSon>(Find(name)),
                                      std::make_shared<engine::Bytes>(3, 1),
                                      [&](auto& answer) { problem = answer; });
        const auto picture = std::make_shared<AssetData>();
        picture->_id = Find(name).thumbnailId;
        picture->name = picture->file = picture->type = "sceneThumbnail";
        WebApi::Instance()->UploadAsset(picture, {4, 5, 6},
                                        [&](bool isDone, auto&) { isPictureStored = isDone; });
        EXPECT_TRUE(application->Until([&] { return problem.empty() && isPictureStored; }));
    }

    // --- What the cloud has ---

    std::vector<SceneLowJSon> Stored() {
        std::optional<StoredProjects> list;
        WebApi::Instance()->GetScenes(WebApi::m_scene, [&](const engine::Text& text) {
            list = engine::ReadJson<StoredProjects>(text).value;
        });
        EXPECT_TRUE(application->Until([&] { return list.has_value(); }));
        return list.value_or(StoredProjects()).scenesLowInfo;
    }
    std::vector<std::string> Names() {
        std::vector<std::string> names;
        for (const auto& project : Stored()) names.push_back(project.name);
        return names;
    }
    SceneLowJSon Find(const std::string& name) {
        for (const auto& project : Stored()) {
            if (project.name == name) return project;
        }
        ADD_FAILURE() << "There is no " << name;
        return {};
    }
    engine::Bytes FileOf(const SceneLowJSon& project) { return FileOf(project._id); }
    engine::Bytes FileOf(const std::string& id) {
        std::optional<engine::Bytes> file;
        WebApi::Instance()->GetFileById(id, [&](auto answer) { file = std::move(answer); });
        EXPECT_TRUE(application->Until([&] { return file.has_value(); })) << id;
        return file.value_or(engine::Bytes());
    }
    static size_t RoomsIn(const engine::Bytes& file) {
        const auto project = ReadProjectFile(file);
        EXPECT_TRUE(project) << project.error;
        return project ? project.value->locationData.size() : 0;
    }
    size_t RoomsInFile(const std::string& name) { return RoomsIn(FileOf(Find(name))); }
    void Open(const std::string& name) {
        const SceneLowJSon project = Find(name);
        Open(std::make_shared<SceneLowJSon>(project), FileOf(project));
    }
    void Open(std::shared_ptr<SceneLowJSon> project, const engine::Bytes& file) {
        const auto stands = Projects().LoadScene(std::move(project), file);
        ASSERT_TRUE(application->Until([&] { return !stands.IsPending(); }));
    }

    // --- What this device has: copies of homes that aren't open ---

    static std::vector<std::shared_ptr<SceneLowJSon>> Copies() {
        return Projects().LoadAutoSaveSceneLowJsons().Get();
    }
    void OpenCopy(const std::shared_ptr<SceneLowJSon>& copy) {
        Open(copy, Projects().LoadAutoSaveScene(copy->_id));
    }

    static inline std::unique_ptr<headless::TestFolder> folder;
    static inline std::unique_ptr<cloud::Server> server;
    static inline cloud::Options options;
    static inline int port = 0;
    static inline std::string home;

    headless::TestFolder device;
    std::unique_ptr<headless::Application> application;
    std::unique_ptr<headless::Robot> user;
};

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

TEST_F(SavingTest, WhoGivesTheHomeNoNameLeavesItUnsaved) {
    BuildRoom();
    user->Tap("Menú");
    user->Frames(2);
    user->Tap("Abrir proyecto");
    user->Frames(2);
    user->Tap("Guardar");
    user->Frames(2);
    EXPECT_TRUE(user->Sees("Nombre del proyecto"));
    user->Tap("No guardar");
    user->Frames(2);
    EXPECT_TRUE(user->CanUse("Mis proyectos"));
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
    for (const char* button : {"Menú", "Abrir proyecto", "Guardar"}) {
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
        step < 3 ? SaveAs(name) : Save();  // by then both sides know its id
        EXPECT_FALSE(CurrentProject::Instance().projectHasChanges);
        EXPECT_THAT(Names(), testing::Contains(name).Times(1));
        EXPECT_EQ(RoomsInFile(name), 1);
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

    application->network.intercept = [this](const HttpRequest& request) {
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

// --- Copies on the device ---

TEST_F(SavingTest, AnUnsavedHomeComesBackAfterTheBrowserWasKilled) {
    BuildRoom();
    application->Seconds(61);
    EXPECT_THAT(Copies(), IsEmpty()) << "it is open";
    OpenBrowser();
    application->Seconds(61);  // with an empty editor
    const auto copies = Copies();
    ASSERT_EQ(copies.size(), 1u);
    EXPECT_EQ(copies[0]->name, "Auto Guardado");
    OpenCopy(copies[0]);
    EXPECT_EQ(Rooms(), 1u);
    EXPECT_TRUE(CurrentProject::Instance().projectHasChanges) << "it is nowhere else";
    EXPECT_FALSE(Projects().CanUserSaveThisProject()) << "it has no name yet";

    OpenBrowser();
    ASSERT_EQ(Copies().size(), 1u) << "killed again at once";
    OpenCopy(Copies()[0]);
    SaveAs("Recuperado");
    OpenBrowser();
    EXPECT_THAT(Copies(), IsEmpty());
}

TEST_F(SavingTest, FurnitureThatStandsInNoRoomComesBackToo) {
    const auto sofa = std::make_shared<ObjectJson>();
    sofa->_id = "sofa";
    JobManager::Instance()->AddJob(std::make_shared<Object3dInstallationJobCommand>(engine::Vector3(), sofa));
    application->Seconds(61);
    OpenBrowser();
    EXPECT_EQ(Copies().size(), 1u);
}

TEST_F(SavingTest, AHomeThatComesBackIsStillTheSameProject) {
    const auto comeBack = [this] {
        BuildRoom();
        Projects().AutoSaveScene();
        OpenBrowser();
        ASSERT_EQ(Copies().size(), 1u);
        OpenCopy(Copies()[0]);
        EXPECT_EQ(CurrentProject::Instance().GetProjectName(), "Terraza");
        EXPECT_EQ(CurrentProject::Instance().GetProjectId(), Find("Terraza")._id);
        EXPECT_TRUE(CurrentProject::Instance().projectHasChanges);
    };
    BuildRoom();
    SaveAs("Terraza");
    comeBack();
    Save();
    EXPECT_FALSE(CurrentProject::Instance().projectHasChanges);
    EXPECT_THAT(Names(), testing::Contains("Terraza").Times(1));
    EXPECT_EQ(RoomsInFile("Terraza"), 2u);

    comeBack();
    SaveElsewhere("Terraza");
    Projects().AutoSaveScene();
    OpenBrowser();
    OpenCopy(Copies()[0]);
    Save();
    EXPECT_TRUE(user->Sees("se ha guardado en otro sitio"));
    user->Tap("Sustituir");
    WaitForCloud();
    EXPECT_EQ(RoomsInFile("Terraza"), 3u);
}

TEST_F(SavingTest, WhatIsEditedDuringASaveComesBackWithTheNewVersion) {
    BuildRoom();
    SaveAs("Porche");
    BuildRoom();
    application->network.intercept = [](const HttpRequest& request) {
        const std::string body(request.body.begin(), request.body.end());
        if (body.find("file=scenefile") != std::string::npos) {
            CurrentProject::Instance().projectHasChanges = true;
            Projects().AutoSaveScene();
        }
        return std::optional<HttpAnswer>();
    };
    Save();
    EXPECT_TRUE(CurrentProject::Instance().projectHasChanges);
    OpenBrowser();
    OpenCopy(Copies().at(0));
    Save();
    EXPECT_FALSE(CurrentProject::Instance().projectHasChanges) << "nobody else has saved";
}

TEST_F(SavingTest, APageThatDiesBeforeItHearsOfItsSaveHasSavedItItself) {
    const auto dieWhileSaving = [this] {
        application->network.intercept = [this](const HttpRequest& request) {
            const std::string body(request.body.begin(), request.body.end());
            if (body.find("file=scenefile") != std::string::npos) application->network.held = "/uploads/";
            return std::optional<HttpAnswer>();
        };
        BuildRoom();
        Projects().AutoSaveScene();
        BuildRoom();
        Projects().TrySaveSceneNoPopup("Pajar", false);
        application->Seconds(5);
        OpenBrowser();
        ASSERT_EQ(Copies().size(), 1u);
        OpenCopy(Copies()[0]);
        EXPECT_EQ(RoomsInFile("Pajar"), Rooms());
    };
    dieWhileSaving();
    EXPECT_EQ(Rooms(), 2u);
    dieWhileSaving();
    EXPECT_EQ(Rooms(), 4u);
    Save();
    EXPECT_FALSE(CurrentProject::Instance().projectHasChanges) << "nobody else has saved";
    EXPECT_THAT(Names(), testing::Contains("Pajar").Times(1));
}

TEST_F(SavingTest, EveryHomeAndEveryAccountHasACopyOfItsOwn) {
    BuildRoom();
    SaveAs("Casa");
    BuildRoom();
    application->Seconds(61);
    OpenBrowser();
    BuildRoom();
    application->Seconds(61);
    Session::m_userId += 1;
    EXPECT_THAT(Copies(), IsEmpty());
    Projects().StartNewProject();
    BuildRoom();
    application->Seconds(61);

    OpenBrowser();
    BuildRoom();
    SaveAs("Otra");
    std::map<std::string, size_t> rooms;
    for (const auto& copy : Copies()) rooms[copy->name] = RoomsIn(Projects().LoadAutoSaveScene(copy->_id));
    EXPECT_THAT(rooms, ElementsAre(testing::Pair("Auto Guardado", 1u), testing::Pair("Casa", 2u)));
    Session::m_userId += 1;
    EXPECT_EQ(Copies().size(), 1u);
    Projects().DeleteAutoSaveScene(Copies()[0]->_id);
    Session::m_userId -= 1;
    EXPECT_EQ(Copies().size(), 2u);
}

TEST_F(SavingTest, TheCopyOfAnEarlierVersionIsStillFound) {
    BuildRoom();
    Projects().AutoSaveScene();
    OpenBrowser();
    const auto copy = Copies()[0];
    const auto scene = ReadProjectFile(Projects().LoadAutoSaveScene(copy->_id)).value;
    Projects().DeleteAutoSaveScene(copy->_id);
    application->storage.SetPreference("SceneLowJson_Autosaved", engine::WriteJson(*copy));
    for (const char* damaged : {"", "null", "[]", R"({"locationData": [null, {"WallData": 7}]})"}) {
        application->storage.SetPreference("Auto Guardado", damaged);
        EXPECT_THAT(Copies(), IsEmpty()) << damaged;
    }
    application->storage.SetPreference("Auto Guardado", engine::WriteJson(scene));
    ASSERT_EQ(Copies().size(), 1u);
    OpenCopy(Copies()[0]);
    EXPECT_EQ(Rooms(), 1u);
    EXPECT_FALSE(application->storage.Preference("Auto Guardado"));
}

TEST_F(SavingTest, ACopyIsWrittenWhenSomethingHasChanged) {
    const auto content = [this] {
        const auto files = application->storage.List(engine::Folder::Persistent, "autosaved");
        return files.empty() ? engine::Bytes()
                             : *application->storage.Read(engine::Folder::Persistent, files[0]);
    };
    const engine::Bytes mark{1, 2, 3};
    BuildRoom();
    application->Seconds(61);
    const std::string home = application->storage.List(engine::Folder::Persistent, "autosaved")[0];
    application->storage.Write(engine::Folder::Persistent, home, mark);
    application->Seconds(121);
    application->engine.Pause(true);
    application->Frames();
    EXPECT_EQ(content(), mark);
    BuildRoom();
    application->engine.Pause(true);
    application->Frames();
    EXPECT_EQ(RoomsIn(content()), 2u);
}

TEST_F(SavingTest, ACopyIsStoredInAStepOfItsOwnUnlessItIsNeedlessByThen) {
    const auto copies = [this] { return application->storage.List(engine::Folder::Persistent, "autosaved"); };
    BuildRoom();
    Projects().AutoSaveScene(false);
    EXPECT_THAT(copies(), IsEmpty());
    Projects().StartNewProject();
    user->Frames(2);
    EXPECT_THAT(copies(), IsEmpty());
    BuildRoom();
    Projects().AutoSaveScene(false);
    user->Frames(2);
    EXPECT_FALSE(copies().empty());
}

TEST_F(SavingTest, WhoUndoesBackToWhatIsSavedHasNothingToSave) {
    const auto copies = [this] { return application->storage.List(engine::Folder::Persistent, "autosaved"); };
    const auto press = [this](const char* button) {
        user->Frames(2);
        user->Tap(button);
        user->Frames(2);
        return static_cast<bool>(CurrentProject::Instance().projectHasChanges);
    };
    EXPECT_FALSE(user->Sees("Cambios sin guardar")) << "nor has a new home";
    BuildRoom();
    user->Frames(2);
    EXPECT_TRUE(user->Sees("Cambios sin guardar"));
    SaveAs("Palomar");
    BuildRoom();
    Projects().AutoSaveScene();
    EXPECT_FALSE(copies().empty());
    user->Frames(2);
    EXPECT_TRUE(user->Sees("Cambios sin guardar"));
    EXPECT_FALSE(press("Deshacer"));
    EXPECT_FALSE(user->Sees("Cambios sin guardar"));
    EXPECT_THAT(copies(), IsEmpty());
    EXPECT_TRUE(press("Rehacer"));
    Projects().AutoSaveScene();
    EXPECT_FALSE(copies().empty());

    KillCloud(4, true);  // it gets the file, but can't say so
    Save();
    user->Tap("Aceptar");
    RestartCloud();
    EXPECT_TRUE(press("Deshacer"));
    EXPECT_EQ(RoomsInFile("Palomar"), 2u);
}

TEST_F(SavingTest, WhatIsBeingSavedCountsAsUnsavedUntilTheCloudHasIt) {
    BuildRoom();
    SaveAs("Desván");
    BuildRoom();
    Projects().TrySaveScene({});
    for (int frame = 0; frame < 5; ++frame) {
        EXPECT_TRUE(CurrentProject::Instance().projectHasChanges);
        user->Frames();
    }
    application->engine.Pause(true);  // the page closes
    application->Frames();
    OpenBrowser();
    ASSERT_EQ(Copies().size(), 1u);
    OpenCopy(Copies()[0]);
    EXPECT_EQ(Rooms(), 2u);

    KillCloud(0);
    SaveAs("Desván 2");
    user->Tap("Aceptar");
    RestartCloud();
    OpenBrowser();
    EXPECT_EQ(Copies().size(), 1u) << "a failed save makes a copy at once";
}

TEST_F(SavingTest, TheCopyWaitsUntilNothingIsBeingDraggedUnlessThePageCloses) {
    struct Hand : PointerUser {
        bool TakesPress() override { return true; }
        void CancelDrag() override { isEmpty = true; }
        bool isEmpty = false;
    } hand;
    BuildRoom();
    user->Hold({400, 300}, 0.1);
    user->MoveTo({450, 300});
    application->Seconds(70);
    EXPECT_FALSE(hand.isEmpty);
    user->Release();
    application->Frames(2);
    BuildRoom();
    user->Hold({400, 300}, 0.1);
    user->MoveTo({450, 300});
    application->engine.Pause(true);  // the page closes
    application->Frames();
    OpenBrowser();
    ASSERT_EQ(Copies().size(), 1u);
    OpenCopy(Copies()[0]);
    EXPECT_EQ(Rooms(), 2u);
}

// A page among others of a browser, which may refuse to store anything.
struct TestVisit : engine::Visit {
    bool isRemembered = true, asks = false;
    std::string name = "here", other;

    TestVisit() { current = this; }
    ~TestVisit() override { current = nullptr; }
    bool IsRemembered() override { return isRemembered; }
    void AskBeforeLeaving(bool asksNow) override { asks = asksNow; }
    std::string Name() override { return name; }
    bool IsGoingOn(const std::string& visit) override { return visit == other; }
};

TEST_F(SavingTest, NobodyIsOfferedWhatIsOpenInAnotherPage) {
    TestVisit visit;
    OpenBrowser();
    BuildRoom();
    Projects().AutoSaveScene();
    visit.other = std::exchange(visit.name, "another");
    OpenBrowser();
    EXPECT_THAT(Copies(), IsEmpty());
    visit.other.clear();
    EXPECT_EQ(Copies().size(), 1u);
}

TEST_F(SavingTest, WhereNothingIsRememberedTheUserLearnsItOnce) {
    TestVisit visit;
    visit.isRemembered = false;
    application->Seconds(10);
    EXPECT_FALSE(visit.asks) << "there is nothing to lose";
    BuildRoom();
    application->Seconds(10);
    EXPECT_TRUE(visit.asks);
    EXPECT_TRUE(user->Sees("no guarda copias"));
    user->Tap("Aceptar");

    SaveAs("Bodega");
    application->Frames(2);
    EXPECT_FALSE(visit.asks);
    BuildRoom();
    application->Seconds(10);
    EXPECT_TRUE(visit.asks);
    EXPECT_FALSE(user->Sees("no guarda copias"));
    visit.isRemembered = true;
    application->Frames(2);
    EXPECT_FALSE(visit.asks);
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

TEST_F(SavingTest, AHomeThatCantBeKeptWaitsUntilItsOwnerIsBack) {
    const auto signIn = [this] {
        EXPECT_TRUE(application->Until([&] { return user->CanUse("Entrar"); }, 30));
        user->Type("E-mail", cloud::Options().demoEmail);
        user->Type("Contraseña", cloud::Options().demoPassword);
        user->Tap("Entrar");
        EXPECT_TRUE(application->Until([&] { return !user->Sees("Contraseña"); }, 30));
        WaitForCloud();
    };
    application->storage.Write(engine::Folder::Persistent, "autosaved",
                               {1});  // there is no room for a folder
    BuildRoom();
    Session::m_token = "old";
    Projects().TrySaveSceneNoPopup("Taller", false);
    EXPECT_TRUE(application->Until([&] { return user->CanUse("Iniciar sesión"); }));
    user->Tap("Iniciar sesión");
    application->Seconds(10);
    EXPECT_FALSE(user->Sees("no guarda copias")) << "nobody can save before they have signed in";
    signIn();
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
    comeAsSomebodyElse("Iniciar sesión");
    signIn();
    EXPECT_EQ(Rooms(), 1u);
    SaveAs("Taller");
    EXPECT_EQ(RoomsInFile("Taller"), 1u);

    BuildRoom();
    comeAsSomebodyElse("Descartar");
    EXPECT_EQ(Rooms(), 0u);
    EXPECT_TRUE(application->Until([&] { return user->CanUse("Nuevo proyecto"); }));
}

TEST_F(SavingTest, WhoSignsOutWithoutSavingLosesTheHomeOnlyOnceTheyAreOut) {
    BuildRoom();
    Projects().AutoSaveScene();
    const auto signOut = [this] {
        Projects().GiveUpChanges();
        Projects().GoOn(ActionType::logout);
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
        UIEvents::Trigger_PopupKillAll();
    }
    UIEvents::OnPopupOpen.RemoveAll(&listener);
    Save({.actionType = ActionType::openSharedCode, .shared = true});
    EXPECT_TRUE(user->Sees(Find("Buhardilla")._id));
    EXPECT_EQ(Find("Buhardilla").shared, 1);
}

}  // namespace
}  // namespace app
