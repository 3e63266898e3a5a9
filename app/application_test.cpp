// The whole application, against the real local cloud.
#include "app/application.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/catalogue/data_provider.h"
#include "app/commands/job_manager.h"
#include "app/core/session.h"
#include "app/core/settings/configuration_installer.h"
#include "app/frame/bars/camera_bar.h"
#include "app/frame/bars/camera_zoom.h"
#include "app/game_manager.h"
#include "app/home/world_manager.h"
#include "app/net/accounts/credentials.h"
#include "app/net/test_client.h"
#include "app/projects/autosave_cycle.h"
#include "app/ui/events/bar_events.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/events/vibration_events.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/pan_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/floor_plan_canvas.h"
#include "cloud/test_cloud.h"
#include "engine/graphics/camera.h"
#include "engine/physics/physics.h"
#include "headless/robot.h"

namespace app {
namespace {

using testing::ElementsAre;
using testing::Gt;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr const char *DEMO = "demo@zelmora.local", *PASSWORD = "zelmora-demo";

// Drives the application through a robot, with one cloud for the suite and a device folder for
// each test. Start makes a new application on that folder and Leave ends it, while the folder
// stays, so a run finds what an earlier one has remembered. The intercept writes down the
// addresses asked for and can answer some of them in the cloud's place.
class ApplicationTest : public testing::Test {
protected:
    // Made once for the suite. Tests that need a failing server break single addresses with the
    // intercept and leave the cloud itself alone.
    static void SetUpTestSuite() { service = std::make_unique<cloud::TestCloud>(); }
    static void TearDownTestSuite() { service = nullptr; }

    // The sink and the popup listener belong to the fixture and not to a run, so they keep working
    // across Leave and Start.
    ApplicationTest() {
        engine::Log::sink = [this](engine::LogLevel, std::string_view line) {
            log += std::string(line) + "\n";
        };
        // The opening of a project selector is how IsInEditor knows that the sign-in is over.
        UIEvents::OnPopupOpen.Add(&listener, [this](PopupType type, auto&, auto&, const Options& options) {
            if (type == PopupType::PROJECT_SELECTOR) selectors.push_back(options);
        });
    }
    // The sink captures this fixture, so the usual one must be back before its members go. The
    // application is still alive here and writes its last lines there.
    ~ApplicationTest() override { engine::Log::sink = std::move(usualLog); }

    // Another run on the same device, up to the sign-in or what comes after it.
    void Start() {
        Leave();
        // The session is static and outlives an application. What Remember has stored isn't
        // touched by this, or no remembered user would get in.
        Session::CleanCredential();
        selectors.clear();
        asked.clear();
        log.clear();
        application = std::make_unique<headless::Application>([] {}, device.path);
        // The address, the intercept and the language must be set before app::Start, whose first
        // questions and texts depend on them.
        application->network.home = service->address;
        application->network.intercept = [this](const engine::HttpRequest& request) {
            asked.push_back(request.url);
            // The list is read at each request, so a test can break or mend an address while the
            // application runs. An address that contains none of the parts goes on to the cloud.
            const bool isBroken = std::any_of(broken.begin(), broken.end(), [&](auto* part) {
                return request.url.find(part) != std::string::npos;
            });
            return isBroken ? std::optional(answer) : std::nullopt;
        };
        application->device.culture.language = language;
        app::Start();
        user = std::make_unique<headless::Robot>(*application);
        // A run comes to rest in the editor, at the sign-in or at an error that offers another
        // try. Tests that expect a failure rely on the third.
        WaitFor([this] {
            return (IsInEditor() || user->Sees("E-mail") || user->CanUse("Reintentar")) && !IsLoading();
        });
        user->Frames(2);
    }
    void Leave() {
        // The robot works on the application, so it goes first.
        user.reset();
        application.reset();
    }
    void Remember(const char* password) {
        Leave();
        // An application that starts nothing lends its device folder for the storing, and is gone
        // again at the end of this function. The next Start then finds the user as if an earlier
        // run had left them there.
        const headless::Application earlier([] {}, device.path);
        CredentialsData{DEMO, password}.Remember();
    }
    // Needs the sign-in in sight. For a second sign-in within one run, selectors must be emptied
    // first, else IsInEditor is true from before and the wait may end too early.
    void SignIn() {
        user->Type("E-mail", DEMO);
        user->Type("Contraseña", PASSWORD);
        user->Tap("Entrar");
        WaitFor([this] { return IsInEditor() && !IsLoading(); });
    }

    template <class Bar>
    static engine::Rect PlaceOf() {
        return engine::Scene::Find<Bar>()->template Get<engine::RectTransform>()->OnScreen();
    }
    // The loading cover is known by its percent sign, so another text with that sign would count
    // as loading, too.
    bool IsLoading() const { return user->Sees("%"); }
    bool IsInEditor() const { return !selectors.empty(); }  // where the selector of projects opens at once
    void WaitFor(const std::function<bool()>& condition) {
        // A condition that doesn't come in time fails the test and shows the log, but the test
        // goes on from there.
        EXPECT_TRUE(application->Until(condition, 30)) << log;
    }
    // Counts the addresses that contain this text, so a short part such as "/search" adds up
    // several questions.
    auto Asked(const char* address) const {
        return std::count_if(asked.begin(), asked.end(),
                             [&](auto& url) { return url.find(address) != url.npos; });
    }

    static inline std::unique_ptr<cloud::TestCloud> service;

    std::vector<const char*> broken;  // parts of the addresses that get this answer:
    engine::HttpAnswer answer;
    std::string language = "es";
    std::vector<std::string> asked;
    std::vector<Options> selectors;
    std::string log;
    // Members get their values before the constructor's body runs, so this still reads the sink
    // from before the fixture set its own.
    decltype(engine::Log::sink) usualLog = engine::Log::sink;
    // Members go in reverse order: the robot, the application, and only then the listener and the
    // folder.
    headless::TestFolder device;
    engine::Object listener;
    std::unique_ptr<headless::Application> application;
    std::unique_ptr<headless::Robot> user;
};

TEST_F(ApplicationTest, LeadsANewUserToTheProjectSelector) {
    Start();
    // Before the sign-in only Basic holds; afterwards Designer and AllSpecializedRole hold as
    // well, and Admin still doesn't.
    const auto roles = [&] {
        using enum ZelmoraRole;
        return std::array{Session::HasCurrentUserRole(Basic), Session::HasCurrentUserRole(Designer),
                          Session::HasCurrentUserRole(Admin),
                          Session::HasCurrentUserRole(AllSpecializedRole)};
    };
    EXPECT_THAT(roles(), ElementsAre(true, false, false, false));
    // Pausing sends the usage report, as the end of the first sign-in below shows. With nobody
    // signed in, nothing may be sent.
    application->engine.Pause(true);
    user->Frames(2);
    EXPECT_EQ(Asked("loggings"), 0);
    application->engine.Pause(false);

    SignIn();
    EXPECT_EQ(Session::m_email, DEMO);
    EXPECT_THAT(roles(), ElementsAre(true, true, false, true));
    EXPECT_EQ(Asked("appConfig/appSetting"), 1);
    // The seven are the lists and the brand settings together. The second sign-in has to reach the
    // same number: fewer would mean that something of the first user's was kept, more that
    // something was fetched twice.
    EXPECT_EQ(Asked("/search") + Asked("appConfig/brandSettings"), 7);
    EXPECT_GT(DataProvider::Instance().allObjectsData->objects.size(), 10u);
    EXPECT_EQ(WorldManager::Instance()->GetRoomCenter(), engine::Vector3()) << "no room stands there";
    EXPECT_FALSE(engine::Physics::IsSimulating());
    EXPECT_EQ(engine::Camera::Main()->Sensor(), (engine::Vector2{36, 20.25f}));
    ASSERT_EQ(selectors.size(), 1u);
    EXPECT_TRUE(user->CanUse("Empezar"));
    EXPECT_FALSE(user->CanUse("Cerrar y volver al proyecto")) << "there is no project behind it";
    application->engine.Pause(true);
    user->Frames(2);
    EXPECT_EQ(Asked("loggings"), 1);

    // Whoever signs in next gets everything anew.
    Session::CleanCredential();
    // This goes on within the same run, so loaded data is still in memory, which a new Start
    // wouldn't show. With both lists emptied, SignIn waits for a new selector and the counts begin
    // at zero.
    selectors.clear();
    asked.clear();
    DataProvider::Instance().settedBrandsFilters = {"orvanta"};
    UIEvents::Trigger_PopupOpen(PopupType::LOGIN, "", "", {"Entrar"});
    user->Frames(2);
    SignIn();
    EXPECT_TRUE(DataProvider::Instance().settedBrandsFilters.empty()) << "whoever was there chose them";
    EXPECT_EQ(Asked("appConfig/appSetting"), 1);
    EXPECT_EQ(Asked("/search") + Asked("appConfig/brandSettings"), 7);
}

TEST_F(ApplicationTest, KeepsItsBarsApartBesideAPanelWhenThePageIsEnlarged) {
    Remember(PASSWORD);
    Start();
    user->Tap("Empezar");
    WaitFor([this] { return user->CanUse("Importar plano") && user->CanUse("2D"); });
    // The same window at growing zoom: 1440 by 900 divided by 1.25 is 1152 by 720, by 1.5 it is
    // 960 by 600, and by 1.8 it is 800 by 500.
    for (const engine::Vector2 size : {engine::Vector2{1440, 900}, {1152, 720}, {960, 600}, {800, 500}}) {
        application->display.shape = {.size = size, .safeArea = {0, 0, size.x, size.y}, .pixelRatio = 1};
        application->Seconds(0.6);
        const engine::Rect bar = PlaceOf<CameraBarComponent>(), zoom = PlaceOf<CameraBarZoomComponent>();
        // Either direction will do: the zoom may begin beyond the bar's right edge or beyond its
        // end in y, so a narrow page may stack the two.
        EXPECT_TRUE(zoom.x > bar.x + bar.width || zoom.y > bar.y + bar.height) << "at " << size.x;
    }
}

TEST_F(ApplicationTest, LetsARememberedUserIn) {
    Remember(PASSWORD);
    Start();
    EXPECT_TRUE(IsInEditor());
    EXPECT_FALSE(user->Sees("E-mail"));

    // Takes the place of the right password in the same folder. The run has to end at the sign-in
    // with its message, from where the right password still gets in.
    Remember("la de antes");
    Start();
    EXPECT_FALSE(IsInEditor());
    EXPECT_TRUE(user->Sees("El e-mail o la contraseña no son correctos"));
    SignIn();
}

TEST_F(ApplicationTest, LetsAUserInAgainWhoseSignInExpiresBeforeTheCatalogueHasCome) {
    Start();
    // The sign-in itself succeeds; only the lists answer 401, so the session ends while the
    // catalogue is loading.
    broken = {"/search"};
    answer = TestNetwork::Answer(401, "");
    // Done by hand, because SignIn would wait for an editor that doesn't come.
    user->Type("E-mail", DEMO);
    user->Type("Contraseña", PASSWORD);
    user->Tap("Entrar");
    WaitFor([this] { return user->CanUse("Iniciar sesión"); });
    broken.clear();
    user->Tap("Iniciar sesión");
    // Time enough to show that the dropped sign-in doesn't lead into the editor by itself later
    // on.
    application->Seconds(1);
    EXPECT_FALSE(IsInEditor());
    SignIn();
    application->Seconds(1);
    // The loading that was broken off must not open a selector of its own beside that of the
    // second sign-in.
    EXPECT_EQ(selectors.size(), 1u);
    EXPECT_TRUE(user->CanUse("Empezar"));
}

TEST_F(ApplicationTest, StartsWithoutWhateverTheServerDoesNotGive) {
    Remember(PASSWORD);
    broken = {"/bundles/", "/texts/", "appSetting", "/search", "brandSettings"};
    // Three ways to give nothing: a refusal, an empty answer and one that can't be read. The last
    // two come with status 200, so that alone doesn't make an answer usable.
    for (const auto& [status, body] : {std::pair{404, ""}, {200, ""}, {200, "busy"}}) {
        answer = TestNetwork::Answer(status, body);
        Start();
        EXPECT_FALSE(IsInEditor()) << "nobody misses a part of the catalogue without knowing it";
        user->Tap("Seguir sin ello");
        WaitFor([this] { return IsInEditor() && !IsLoading(); });
    }
}

TEST_F(ApplicationTest, GoesOnWhereTheServerFailedWhenTheUserRetries) {
    Remember(PASSWORD);
    // One step fails in each round and the others work. After the retry the loading has to get
    // from that step to the editor without a new sign-in.
    for (const char* step : {"appSetting", "/search", "brandSettings"}) {
        broken = {step};
        answer = TestNetwork::Answer(500, "");
        Start();
        EXPECT_FALSE(IsInEditor()) << step;
        broken.clear();
        user->Tap("Reintentar");
        WaitFor([this] { return IsInEditor() && !IsLoading(); });
    }
}

TEST_F(ApplicationTest, SaysWhatItDoesWithoutBundlesAndTexts) {
    broken = {"/bundles/"};
    answer = TestNetwork::Answer(404, "Not here");
    Start();
    // Asked for once: a 404 leads to the built-in style without another try.
    EXPECT_EQ(Asked("/bundles/Development/UIStyleOrv"), 1);
    // Compared as one piece of text, so the four lines must follow each other in this order with
    // nothing between them.
    EXPECT_THAT(log, HasSubstr("Error downloading Style: AddressableResourceHandler\n"
                               "Default Style Initialized\n"
                               "Error downloading Asset: AddressableResourceHandler\n"
                               "Default System data Initialized\n"));
    EXPECT_TRUE(user->CanUse("Entrar"));
}

TEST_F(ApplicationTest, SpeaksTheVisitorsLanguageWithoutTheServersTexts) {
    broken = {"/texts/"};
    // What a public network answers in the server's place: status 200, but a page instead of
    // texts. Only the content tells that it isn't usable.
    answer = TestNetwork::Answer(200, "<html>Sign in to this network</html>");
    language = "fr";  // which the texts don't have
    Start();
    EXPECT_TRUE(user->CanUse("Sign in") && user->Sees("Remember me"));
    EXPECT_EQ(ConfigurationInstaller::Instance().GetLanguage(), SystemLanguage::English) << "products too";
}

// --- The core's own services ---

TEST_F(ApplicationTest, SavesAMinuteAfterTheLatestStart) {
    Start();
    const auto core = AutosaveCycle::Instance();
    int saved = 0;
    core->autoSaveScene = [&] { ++saved; };
    // Moves the device's clock on instead of waiting, and gives the cycle one frame to notice. It
    // returns the saves since the last call and starts counting at zero again.
    const auto savedAfter = [&](double seconds) {
        application->device.now += seconds;
        application->Frames();
        return std::exchange(saved, 0);
    };
    core->StartAutosaveCycle();
    EXPECT_EQ(savedAfter(40), 0);
    core->StartAutosaveCycle();
    // The second start came at 40 seconds, so this is 99 seconds after the first but only 59 after
    // the second. One more second makes the full minute.
    EXPECT_EQ(savedAfter(59), 0);
    EXPECT_EQ(savedAfter(1), 1);
    // The cycle goes on by itself: the next save comes 60 seconds after the last, again not at 59.
    EXPECT_EQ(savedAfter(59), 0);
    EXPECT_EQ(savedAfter(1), 1);
    application->engine.Pause(true);
    EXPECT_EQ(std::exchange(saved, 0), 1) << "the page may never come back";
    application->engine.Pause(false);
    core->StopAutosaveCycle();
    EXPECT_EQ(savedAfter(61), 0);
    // A pause saves only while the cycle runs; once it is stopped, neither time nor a pause does.
    application->engine.Pause(true);
    EXPECT_EQ(saved, 0);
}

// A job that only writes down what is asked of it. The diary belongs to the test, and Destroy
// leaves it alone because the job may be dropped after the string has gone.
class Edit : public IJobCommand {
public:
    explicit Edit(std::string& diary) : diary(diary) {}
    void Execute() override { diary += "do "; }
    void Undo() override { diary += "undo "; }
    void Redo() override { diary += "redo "; }
    void Destroy() override {}
    std::string Summary() const override { return {}; }

private:
    std::string& diary;
};

TEST_F(ApplicationTest, UndoesWithTheKeyboardWhereTheHomeIsSeenAsAWhole) {
    Start();
    std::string diary;
    // All keys go down before a frame runs, so two shortcuts in one call arrive in the same frame.
    // The diary is emptied first, so the answer holds only what this press did.
    const auto press = [&](const std::vector<const char*>& keys, bool typing = false) {
        diary.clear();
        for (const char* key : keys) application->engine.Receive(engine::KeyEvent{key, true, typing});
        application->Frames();
        for (const char* key : keys) application->engine.Receive(engine::KeyEvent{key, false, typing});
        application->Frames(3);
        return diary;
    };
    JobManager::Instance()->AddJob(std::make_shared<Edit>(diary));
    application->Frames(3);

    EXPECT_EQ(press({"Control+z"}), "") << "behind a popup";
    UIEvents::Trigger_PopupKillAll();
    SceneCameraManager& camera = *GameManager::Instance()->sceneCameraManager;
    // Each round ends with the job redone, so the second view starts from the same state as the
    // first.
    for (CameraBaseState* mode :
         std::initializer_list<CameraBaseState*>{camera.orbitController.get(), camera.panController.get()}) {
        camera.SetMode(mode, false, false);
        EXPECT_EQ(press({"Control+z"}, true), "") << "typed into a field";
        // Of two shortcuts in one frame only the undo counts. The redo isn't kept for later
        // either: the next undo finds nothing left, and only a new Control+y brings the job back.
        EXPECT_EQ(press({"Control+z", "Control+y"}), "undo ");
        EXPECT_EQ(press({"Control+z"}), "");
        EXPECT_EQ(press({"Control+y"}), "redo ");
        EXPECT_EQ(press({"Control+z"}), "undo ");
        EXPECT_EQ(press({"Control+Shift+z"}), "redo ");
    }
    // Without a view the shortcut does nothing, though the redone job could be undone.
    camera.SetNullState();
    EXPECT_EQ(press({"Control+z"}), "");
}

TEST_F(ApplicationTest, OpensPanelsWhileTheirBarIsHidden) {
    Remember(PASSWORD);
    Start();
    user->Tap("Empezar");
    UIEvents::Trigger_ShowHidePanelBar(false);
    // Asked for while the bar is hidden, the panel must still be there when the bar is shown
    // again.
    UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::RULER, {});
    UIEvents::Trigger_ShowHidePanelBar(true);
    application->Seconds(1);
    EXPECT_TRUE(user->CanUse("Cerrar panel"));
}

TEST_F(ApplicationTest, TakesTheFloorPlanAwayWhereThereIsOne) {
    Start();
    std::vector<bool> told;
    UIEvents::OnShowHidePlaneHiderToggle.Add(&listener, [&](bool isVisible) { told.push_back(isVisible); });
    FloorPlanCanvas::Instance()->ClearPlane();
    // Nothing was imported yet, so clearing has nothing to announce. After the import the same
    // call tells it once, with false.
    EXPECT_THAT(told, IsEmpty());

    FloorPlanCanvas::Instance()->Import(engine::Texture::FromColor(engine::Color::White()));
    FloorPlanCanvas::Instance()->ClearPlane();
    EXPECT_THAT(told, ElementsAre(false));
    EXPECT_FALSE(FloorPlanCanvas::Instance()->HasPicture());
}

TEST_F(ApplicationTest, ShakesTheDevice) {
    Start();
    UIEvents::Trigger_Vibrate(80);
    UIEvents::Trigger_VibratePop();
    UIEvents::Trigger_VibratePeek();
    // Only the first length comes from the caller; the other two have lengths of their own, of
    // which it only matters that they aren't zero.
    EXPECT_THAT(application->device.vibrations, ElementsAre(80, Gt(0), Gt(0)));
}

TEST_F(ApplicationTest, TellsWhenTheSettingsAreReady) {
    // Made by hand, because the fixture's Start waits until the loading is done, and the first
    // listeners have to be there before the settings are.
    application = std::make_unique<headless::Application>(app::Start);
    auto& core = ConfigurationInstaller::Instance();
    int told = 0;
    const auto tell = [&] { ++told; };
    core.AddListenerSettingsDownloaded(&listener, tell);
    // The temporary object dies at the end of this statement. Its callback must be dropped, or
    // told would be 2 after the frames below.
    core.AddListenerSettingsDownloaded(std::make_unique<engine::Object>().get(), tell);  // gone at once
    EXPECT_EQ(told, 0);
    application->Frames(10);
    EXPECT_EQ(told, 1);
    // Whoever comes after the settings is told at once, within this call and without another
    // frame.
    core.AddListenerSettingsDownloaded(&listener, tell);
    EXPECT_EQ(told, 2);
}

}  // namespace
}  // namespace app
