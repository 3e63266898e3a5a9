#include "app/game_manager.h"
#include "app/ui/popups/popup_events.h"
#include "app/world_manager.h"
#include "app/net/web_api.h"
#include "app/projects/project_file.h"
#include "app/projects/scene_entity_data_builder.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/pan_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/scenery.h"
#include "web/showroom/showroom.h"

namespace showroom {

using app::SceneCameraManager;

namespace {

// Goes the way of every visitor, and takes the demo home where others choose a project.
class Visitor : public engine::Component {
public:
    void OnCreated() override { app::UIEvents::OnPopupOpen.Add(this, &Visitor::Answer); }

private:
    void Answer(app::PopupType popup, const std::string&, const std::string&, const app::Options&) {
        if (popup == app::PopupType::LOGIN) {
            app::NetworkEvents::OnNetProcessFinish.Add(app::GameManager::Instance().Get(),
                                                       &app::GameManager::EndLogin);
            app::WebApi::Instance()->LoginToServer("demo@zelmora.local", "zelmora-demo");
        } else if (popup == app::PopupType::PROJECT_SELECTOR) {
            app::WebApi::Instance()->GetFileById(
                "demo-home", [this](const std::optional<engine::Bytes>& file) {
                    const auto project = app::ReadProjectFile(file.value_or(engine::Bytes()));
                    if (!project) return engine::Log::Error(project.error);
                    builder.BuildSceneEntity(*project);
                });
        }
    }

    app::SceneEntityDataBuilder builder;
};

}  // namespace

void OpenHome() {
    app::WorldManager::Instance()->CreateSceneHierarchy();
    SceneCameraManager& cameras = app::MakeScenery();
    cameras.SetMode(cameras.panController.get(), false, false);
    MakeHomeControls();

    engine::Scene::Make<Visitor>("Visitor");
    engine::SceneObject& core = engine::Scene::Create("GameManager");
    core.Add<app::WebApi>();
    core.Add<app::GameManager>().sceneCameraManager = cameras;
}

}  // namespace showroom
