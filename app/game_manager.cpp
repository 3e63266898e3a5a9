#include "app/game_manager.h"

#include "app/catalogue/data_provider.h"
#include "app/commerce/retailer_stock.h"
#include "app/core/keys.h"
#include "app/core/session.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/settings/graphics_quality.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/texts/location_controller.h"
#include "app/editing/edition_manager.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/static_resources.h"
#include "app/home/world_manager.h"
#include "app/net/accounts/credentials.h"
#include "app/net/close_browser_tab_android.h"
#include "app/net/connection_control_management.h"
#include "app/net/dependencies_manager.h"
#include "app/net/web_api.h"
#include "app/projects/save_and_load_manager.h"
#include "app/render/unsent_orders.h"
#include "app/ui/covered.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/events/vibration_events.h"
#include "app/ui/pointer/scene_pointer.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/floor_plan_canvas.h"
#include "engine/graphics/camera.h"
#include "engine/host.h"
#include "engine/math/random.h"
#include "engine/physics/physics.h"
#include "engine/ui/graphic.h"
#include "engine/voice.h"

namespace app {
namespace {

constexpr uint32_t REQUESTS_AT_ONCE = 10;
constexpr float LOADING_OPACITY = 0.8f;
constexpr double PATIENCE_FOR_TEXTS = 5;                   // seconds, since there are others already
constexpr engine::Vector2 CAMERA_SENSOR{36, 20.25f};       // millimetres
constexpr int SHORT_VIBRATION = 30, FAINT_VIBRATION = 15;  // milliseconds

}  // namespace

GameManager::GameManager()
    : locationController(std::make_unique<LocationController>([this](auto onAnswer) {
          const auto& edition = ConfigurationInstaller::Instance().GetInstallSettings();
          webApi->GetCSVFromDrive(edition.LOCALIZATION_URL, std::move(onAnswer));
      })) {}

GameManager::~GameManager() = default;

void GameManager::OnCreated() {
    if (auto* camera = engine::Camera::Main()) camera->SetSensor(CAMERA_SENSOR);
    webApi = Get<WebApi>();
    requestQueue = std::make_unique<RequestQueue>(
        REQUESTS_AT_ONCE, [this](RequestQueue::Task task) { StartRoutine(std::move(task)); });
    ConnectionControlManagement::Instance().SetRequestQueue(*requestQueue);
    DataProvider::Instance();  // begins with an empty disk cache
    locationController->isProduction = ConfigurationInstaller::Instance().IsProductionEnvironment();

    NetworkEvents::OnSignIn.Add(this, &GameManager::SignIn);
    NetworkEvents::OnNetProcessFinish.Add(this, &GameManager::EndLogin);
    UIEvents::OnVibrate.Add(this, &GameManager::VibrateWithTime);
    UIEvents::OnVibratePop.Add(this, &GameManager::VibratePop);
    UIEvents::OnVibratePeek.Add(this, &GameManager::VibratePeek);

    GraphicsQuality::Instance().SettingGraphicsQuality();
    engine::Physics::SetSimulating(false);  // until a project's objects stand
    ShowTextsAtOnce();
    UIEvents::Trigger_ShowLoading(1, LOADING_OPACITY, true);
    NetworkEvents::Trigger_LoadProgress(0);
    DependenciesManager::Instance().DownloadSettings([this] { GenerateLocations(); });
}

// --- The start-up chain ---

// Whatever the network does, people read their own language.
void GameManager::ShowTextsAtOnce() {
    locationController->OnProcessLocations.Add(this,
                                               [] { engine::Voice::speak(Localized("LANG_00", "es")); });
    ConfigurationInstaller::Instance().InstallZelmoraLanguage(*locationController);
    locationController->ProcessKnownLocations();
}

void GameManager::GenerateLocations() {
    ConfigurationInstaller::Instance().SetSettingsDownloaded();

    // The page changes its texts when newer ones come late.
    const engine::Promise<> isReady;
    locationController->DownloadLocalizationDB(
        [this, isReady](const std::string& table) {
            locationController->ProcessCurrentLocations(table);
            isReady.Resolve();
        },
        [isReady](const std::string&) { isReady.Resolve(); });
    StartRoutine([isReady]() -> engine::Routine {
        co_await engine::RealSeconds(PATIENCE_FOR_TEXTS);
        isReady.Resolve();
    });
    isReady.Then([this] { Enrollment(); });
}

void GameManager::Enrollment() {
    const std::optional<CredentialsData> remembered = CredentialsData::Remembered();
    if (!remembered) {
        OpenLogin("");
        return;
    }
    NetworkEvents::OnDropError.Add(this, &GameManager::ShowLoginError);
    SignIn(remembered->user, remembered->pass);
}

void GameManager::SignIn(const std::string& email, const std::string& password) {
    constexpr int TASKS = 1 + DependenciesManager::PARTS;  // and the sign-in itself
    UIEvents::Trigger_ShowLoading(TASKS, LOADING_OPACITY, true);
    NetworkEvents::Trigger_LoadProgress(0);
    webApi->LoginToServer(email, password);
}

void GameManager::OpenLogin(const std::string& error) {
    const std::string label = Localized("LOG_12", "Entrar");
    UIEvents::Trigger_PopupOpen(PopupType::LOGIN, "", "", {label, error});
    UIEvents::Trigger_HideLoading();
}

void GameManager::ShowLoginError(const std::string& message) {
    NetworkEvents::OnDropError.Remove(this, &GameManager::ShowLoginError);
    OpenLogin(message);
}

void GameManager::EndLogin(NetProcess process) {
    if (process != NetProcess::LOGIN) return;
    NetworkEvents::OnDropError.Remove(this, &GameManager::ShowLoginError);
    NetworkEvents::Trigger_LoadProgress(1);
    NetworkEvents::Trigger_LoadUpdateTasks();
    DataProvider::Instance().settedBrandsFilters.clear();  // somebody else may have signed in
    DependenciesManager::Instance().DownloadDependencies([this, visitor = Session::m_token] {
        if (visitor == Session::m_token) OnDependenciesDownloadCompleted();
    });
}

void GameManager::OnDependenciesDownloadCompleted() {
    BuildMeasures::SetBuildConfiguration();
    // From now on the end of the visit is reported.
    if (auto* visit = WorldManager::Instance()->Get<CloseBrowserTabAndroid>()) visit->ActiveListener();
    // Whoever has signed in may have another retailer.
    if (auto* previous = Owner().Get<RetailerStock>()) engine::Scene::DestroyNow(previous);
    Owner().Add<RetailerStock>();
    UIEvents::Trigger_HideLoading();
    UnsentOrders::WithdrawThoseOfEarlierVisits();
    SaveAndLoadManager::Instance().GoOnAfterSignIn();
}

// --- Undo and redo ---

void GameManager::OnFrame() {
    const bool undoes = keys::UNDO.Take();
    if ((!undoes && !keys::REDO.Take()) || !CanUndoHere()) return;
    undoes ? EditionManager::Instance()->Undo() : EditionManager::Instance()->Redo();
}

bool GameManager::CanUndoHere() const {
    if (IsEditorCovered()) return false;
    const CameraBaseState* mode = sceneCameraManager ? sceneCameraManager->currentMode : nullptr;
    return mode && mode->IsEditing();
}

// --- Vibrations ---

void GameManager::VibrateWithTime(int64_t milliseconds) {
    engine::Host::Current().device.Vibrate(static_cast<int>(milliseconds));
}

void GameManager::VibratePop() {
    VibrateWithTime(SHORT_VIBRATION);
}

void GameManager::VibratePeek() {
    VibrateWithTime(FAINT_VIBRATION);
}

}  // namespace app
