// Projects between a browser and a cloud that can die at every step, for tests.
#pragma once

#include <gtest/gtest.h>

#include "app/application.h"
#include "app/commands/location_installation_job_command.h"
#include "app/home/current_project.h"
#include "app/home/records/scene_entity_data.h"
#include "app/home/world_manager.h"
#include "app/net/accounts/credentials.h"
#include "app/net/api_calls.h"
#include "app/net/records/asset_data.h"
#include "app/net/records/scene_low_json.h"
#include "app/net/web_api.h"
#include "app/projects/project_file.h"
#include "app/projects/save_and_load_manager.h"
#include "app/ui/events/popup_events.h"
#include "cloud/server.h"
#include "engine/io/json.h"
#include "engine/io/record_description.h"
#include "engine/io/record_json.h"
#include "headless/robot.h"

namespace app {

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
        visitor.Remember();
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
        application->network.intercept = [this](const engine::HttpRequest& request) {
            return Meddle(request);
        };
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
    std::optional<engine::HttpAnswer> Meddle(const engine::HttpRequest& request) {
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
        return engine::HttpAnswer();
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

    void SignIn() {
        EXPECT_TRUE(application->Until([&] { return user->CanUse("Entrar"); }, 30));
        user->Type("E-mail", cloud::Options().demoEmail);
        user->Type("Contraseña", cloud::Options().demoPassword);
        user->Tap("Entrar");
        EXPECT_TRUE(application->Until([&] { return !user->Sees("Contraseña"); }, 30));
        WaitForCloud();
    }
    void SignInAgain() {  // once it has turned out that the sign-in has expired
        EXPECT_TRUE(application->Until([&] { return user->CanUse("Iniciar sesión"); }));
        user->Tap("Iniciar sesión");
        SignIn();
    }

    // Another window, before the next request of this one.
    static void SaveAtOnce(const std::string& id) {
        headless::Network other;
        other.home = home;
        std::string address;
        other.Send(ChangeOfAsset(id, {{"file", "scenefile"}}),
                   [&](const engine::HttpAnswer& answer) {
                       address = engine::ReadJson<SceneLowJSon>(TextOf(answer.body))->fileUrl;
                   },
                   {});
        other.Deliver();
        other.Send(PostOfBytes(address, {7}), [](auto) {}, {});
        other.Deliver();
    }
    void SaveElsewhere(const std::string& name) {
        std::string problem = "none yet";
        bool isPictureStored = false;
        WebApi::Instance()->PostScene(std::make_shared<SceneLowJSon>(Find(name)), {1, 2, 3},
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
        WebApi::Instance()->GetScenes(WebApi::m_scene, [&](const engine::OptionalText& text) {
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
    CredentialsData visitor{cloud::Options().demoEmail, cloud::Options().demoPassword};
    std::unique_ptr<headless::Application> application;
    std::unique_ptr<headless::Robot> user;
};

}  // namespace app
