// The application core: starts everything up, knows who is signed in, and owns request queue and autosave.
#pragma once

#include <memory>
#include <string>

#include "app/core/broker_event_manager.h"
#include "app/core/request_queue.h"
#include "app/net/network_events.h"
#include "engine/object/singleton.h"

namespace app {

class LocationController;
class SceneCameraManager;
class WebApi;
struct ApplicationStyle;

// Flags.
enum class ZelmoraRole { Basic = 0, Designer = 1, Admin = 2, AllSpecializedRole = 3 };

// The chain: settings bundles → texts → sign-in → the server's settings → catalogue → project selector. Each
// step starts when the one before has called back; no failure but that of the sign-in holds it up.
class GameManager : public engine::Singleton<GameManager> {
public:
    GameManager();
    ~GameManager() override;

    // --- Who is signed in; empty and 0 when nobody is ---
    static inline std::string m_email, m_token, m_crmAccountId;
    static inline int32_t m_userId = 0;
    static void SetCredentials(const std::string& email, const std::string& token, int32_t userId,
                               const std::string& crmAccountId);
    static void CleanCredential() { SetCredentials("", "", 0, ""); }
    void ConfigZelmoraRoles();  // every signed-in user is a designer
    bool HasCurrentUserRole(ZelmoraRole role) const;

    // --- Settings ---
    std::shared_ptr<ApplicationStyle> m_ApplicationStyle;  // null until the settings are ready
    // Runs the action then, or now. Not when its owner is gone by then.
    void AddListenerSettingsDownloaded(engine::Object* owner, std::function<void()> action);
    const std::unique_ptr<LocationController> locationController;

    // --- The sign-in ---
    // Covers the screen until the editor is ready. The outcome travels over NetworkEvents; whoever hears of a
    // failure has EndLogin() leave them.
    void SignIn(const std::string& email, const std::string& password);
    void EndLogin(NetProcess process);
    void ShowLoginError(const std::string& message);

    // --- Autosave ---
    static constexpr double AUTOSAVE_DELAY = 60;  // seconds of real time
    std::function<void()> autoSaveScene;          // what it does; nothing until there are projects to keep
    void StartAutosaveCycle();                    // from the beginning
    void StopAutosaveCycle();

    // --- For everybody ---
    static inline BrokerEventManager m_brokerManager;
    engine::Ref<WebApi> webApi;
    engine::Ref<SceneCameraManager> sceneCameraManager;
    static std::string GetAnUID();  // ten letters and digits
    void ClearPlane();              // takes the imported floor plan away
    void VibrateWithTime(int64_t milliseconds);
    void VibratePop();
    void VibratePeek();

    void OnCreated() override;
    void OnFrame() override;
    void OnPaused(bool paused) override;
    void OnQuitting() override;

private:
    void ShowTextsAtOnce();
    void GenerateLocations();
    void Enrollment();
    void OpenLogin(const std::string& error);
    void OnDependenciesDownloadCompleted();
    bool CanUndoHere() const;
    engine::Routine Autosave();

    engine::Event<> OnDownloadSettingsCompleted;
    std::unique_ptr<RequestQueue> requestQueue;
    engine::RoutineHandle autosave;
    int currentZelmoraRole = 0;
};

}  // namespace app
