// The application core: starts everything up, knows who is signed in, and owns request queue and autosave.
#pragma once

#include <memory>
#include <string>

#include "app/core/request_queue.h"
#include "app/ui/events/network_events.h"
#include "engine/object/singleton.h"

namespace app {

class LocationController;
class SceneCameraManager;
class WebApi;

// The chain: settings bundles → texts → sign-in → the server's settings and catalogue → project selector.
// Each step starts when the one before has called back; no failure but that of the sign-in holds it up.
class GameManager : public engine::Singleton<GameManager> {
public:
    GameManager();
    ~GameManager() override;

    const std::unique_ptr<LocationController> locationController;

    // --- The sign-in ---
    // Covers the screen until the editor is ready. The outcome travels over NetworkEvents.
    void SignIn(const std::string& email, const std::string& password);
    void EndLogin(NetProcess process);
    void ShowLoginError(const std::string& message);

    // --- For everybody ---
    engine::Ref<WebApi> webApi;
    engine::Ref<SceneCameraManager> sceneCameraManager;
    void VibrateWithTime(int64_t milliseconds);
    void VibratePop();
    void VibratePeek();

    void OnCreated() override;
    void OnFrame() override;

private:
    void ShowTextsAtOnce();
    void GenerateLocations();
    void Enrollment();
    void OpenLogin(const std::string& error);
    void OnDependenciesDownloadCompleted();
    bool CanUndoHere() const;

    std::unique_ptr<RequestQueue> requestQueue;
};

}  // namespace app
