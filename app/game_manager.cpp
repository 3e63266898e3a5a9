#include "app/game_manager.h"

#include "app/catalogue/data_provider.h"
#include "app/catalogue/dependencies_manager.h"
#include "app/commands/job_manager.h"
#include "app/commerce/retailer_stock.h"
#include "app/core/keys.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/settings/graphics_quality.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/texts/location_controller.h"
#include "app/core/vibration_events.h"
#include "app/editing/edition_manager.h"
#include "app/editing/plans/floor_plan_canvas.h"
#include "app/editing/scene_pointer.h"
#include "app/editing/wall_build_mode.h"
#include "app/net/accounts/credentials.h"
#include "app/net/connection_control_management.h"
#include "app/net/web_api.h"
#include "app/scene/static_resources.h"
#include "app/ui/popups/popup_events.h"
#include "app/ui/views/complete_panel_manager.h"
#include "app/view/cameras/camera_events.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/pan_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/world_manager.h"
#include "embedded/TEXTS.h"
#include "engine/graphics/camera.h"
#include "engine/host.h"
#include "engine/math/random.h"
#include "engine/physics/physics.h"
#include "engine/ui/graphic.h"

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

void GameManager::OnQuitting() {
    StopAutosaveCycle();
}

// --- The start-up chain ---

// Those that came with the application, then those of the latest visit: whatever the network does, people
// read their own language.
void GameManager::ShowTextsAtOnce() {
    ConfigurationInstaller::Instance().InstallZelmoraLanguage(*locationController);
    std::string_view builtIn = embedded::TEXTS;
    while (builtIn.ends_with('\n')) builtIn.remove_suffix(1);  // else the rest is a text without a key
    locationController->ProcessCurrentLocations(std::string(builtIn));
    const std::string stored = locationController->GetCSV();
    if (!stored.empty()) locationController->ProcessCurrentLocations(stored);
}

void GameManager::GenerateLocations() {
    m_ApplicationStyle = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>();
    OnDownloadSettingsCompleted.Raise();
    OnDownloadSettingsCompleted.Clear();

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
    constexpr int TASKS = 2 + DependenciesManager::PARTS;  // the sign-in itself, settings, catalogue
    UIEvents::Trigger_ShowLoading(TASKS, LOADING_OPACITY, true);
    NetworkEvents::Trigger_LoadProgress(0);
    NetworkEvents::OnNetProcessFinish.Add(this, &GameManager::EndLogin);
    webApi->LoginToServer(email, password);
}

void GameManager::OpenLogin(const std::string& error) {
    const std::string label =
        LocalizationHelper::TextOr(LocationController::SEND_LOGIN_TEXT_LOCATION_KEY, "Enviar");
    UIEvents::Trigger_PopupOpen(PopupType::LOGIN, "", "", {label, error});
    UIEvents::Trigger_HideLoading();
}

void GameManager::ShowLoginError(const std::string& message) {
    NetworkEvents::OnNetProcessFinish.Remove(this, &GameManager::EndLogin);
    NetworkEvents::OnDropError.Remove(this, &GameManager::ShowLoginError);
    OpenLogin(message);
}

void GameManager::EndLogin(NetProcess process) {
    if (process != NetProcess::LOGIN) return;
    NetworkEvents::OnNetProcessFinish.Remove(this, &GameManager::EndLogin);
    NetworkEvents::OnDropError.Remove(this, &GameManager::ShowLoginError);
    NetworkEvents::Trigger_LoadProgress(1);
    NetworkEvents::Trigger_LoadUpdateTasks();
    const auto download = [this](const std::string& address, auto onAnswer) {
        webApi->GetPrivateEndpointCall(address, std::move(onAnswer));
    };
    // Both at once, since each has its way to the server and back.
    const engine::Promise<> hasSettings;
    ConfigurationInstaller::Instance().DownloadingAppSettings(download, [hasSettings] {
        WallBuildMode::SetBuildConfiguration();
        WorldManager::Instance()->AddCloseEventListener();
        hasSettings.Resolve();
    });
    DependenciesManager::Instance().DownloadDependencies(
        [this, hasSettings] { hasSettings.Then([this] { OnDependenciesDownloadCompleted(); }); });
}

void GameManager::OnDependenciesDownloadCompleted() {
    Owner().GetOrAdd<RetailerStock>();
    UIEvents::Trigger_HideLoading();
    // Without its close button, and without one of its lists already open.
    UIEvents::Trigger_PopupOpen(PopupType::PROJECT_SELECTOR, "", "", {"", "", false, true});
}

void GameManager::AddListenerSettingsDownloaded(engine::Object* owner, std::function<void()> action) {
    if (m_ApplicationStyle) return action();
    OnDownloadSettingsCompleted.Add(owner, std::move(action));
}

// --- Undo and redo ---

void GameManager::OnFrame() {
    const bool undoes = keys::UNDO.Take();
    if ((!undoes && !keys::REDO.Take()) || !CanUndoHere()) return;
    EditionManager::Instance()->DeselectSelectedObject();
    undoes ? JobManager::Instance()->UndoJob() : JobManager::Instance()->RedoJob();
}

bool GameManager::CanUndoHere() const {
    if (CompletePanelManager::Exists() && CompletePanelManager::Instance()->GetCurrentPanel()) return false;
    const CameraBaseState* mode = sceneCameraManager ? sceneCameraManager->currentMode : nullptr;
    return dynamic_cast<const OrbitCameraController*>(mode) || dynamic_cast<const PanCameraController*>(mode);
}

// --- Who is signed in ---

void GameManager::SetCredentials(const std::string& email, const std::string& token, int32_t userId,
                                 const std::string& crmAccountId) {
    m_email = email;
    m_token = token;
    m_userId = userId;
    m_crmAccountId = crmAccountId;
}

void GameManager::ConfigZelmoraRoles() {
    currentZelmoraRole |= static_cast<int>(ZelmoraRole::Designer);
}

bool GameManager::HasCurrentUserRole(ZelmoraRole role) const {
    const int asked = static_cast<int>(role);
    if (role == ZelmoraRole::AllSpecializedRole) return (currentZelmoraRole & asked) != 0;
    return (currentZelmoraRole & asked) == asked;
}

// --- Autosave ---

void GameManager::StartAutosaveCycle() {
    StopAutosaveCycle();
    autosave = StartRoutine(Autosave());
}

void GameManager::StopAutosaveCycle() {
    autosave.Stop();
}

// A page that is closed, or that a phone closes while something else is in front of it, was hidden first.
void GameManager::OnPaused(bool paused) {
    if (paused && autosave.IsRunning() && autoSaveScene && !ScenePointer::Instance()->IsTaken())
        autoSaveScene();
}

engine::Routine GameManager::Autosave() {
    for (;;) {
        co_await engine::RealSeconds(AUTOSAVE_DELAY);
        // A copy has no place for what is in somebody's hands.
        while (ScenePointer::Instance()->IsTaken()) co_await engine::NextFrame();
        if (autoSaveScene) autoSaveScene();
    }
}

// --- Services for everybody ---

std::string GameManager::GetAnUID() {
    constexpr std::string_view SYMBOLS = "abcdef0123456789";
    std::string id(10, ' ');
    for (char& symbol : id) symbol = SYMBOLS[static_cast<size_t>(engine::Random::Below(16))];
    return id;
}

void GameManager::ClearPlane() {
    FloorPlanCanvas& plan = *FloorPlanCanvas::Instance();
    if (!plan.HasPicture()) return;
    plan.Clear();
    UIEvents::Trigger_ShowHidePlaneHiderToggle(false);
}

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
