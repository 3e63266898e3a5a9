#include "app/core/game_manager.h"
#include "app/core/ui_events.h"
#include "app/core/world_manager.h"
#include "app/net/web_api.h"
#include "app/projects/project_file.h"
#include "app/projects/scene_entity_data_builder.h"
#include "app/view/directional_light_controller.h"
#include "app/view/orbit_camera_controller.h"
#include "app/view/pan_camera_controller.h"
#include "app/view/scene_camera_manager.h"
#include "app/view/scenery.h"
#include "engine/input/input.h"
#include "engine/ui/build.h"
#include "web/showroom/showroom.h"

namespace showroom {

using app::LightMode;
using app::SceneCameraManager;

namespace {

// Goes the way of every visitor, and takes the demo home where others choose a project.
class Visitor : public engine::Component {
public:
    void OnCreated() override { app::UIEvents::OnPopupOpen.Add(this, &Visitor::Answer); }

private:
    void Answer(app::PopupType popup, const std::string&, const std::string&, const app::Options&) {
        if (popup == app::PopupType::LOGIN) {
            app::NetworkEvents::OnNetProcessFinish.Add(app::GameManager::Instance().Get(), &app::GameManager::EndLogin);
            app::WebApi::Instance()->LoginToServer("demo@zelmora.local", "zelmora-demo");
        } else if (popup == app::PopupType::PROJECT_SELECTOR) {
            app::WebApi::Instance()->GetFileById("demo-home", [this](const std::optional<engine::Bytes>& file) {
                const auto project = app::ReadProjectFile(file.value_or(engine::Bytes()));
                if (!project) return engine::Log::Error(project.error);
                builder.BuildSceneEntity(*project);
            });
        }
    }

    app::SceneEntityDataBuilder builder;
};

class ViewKeys : public engine::Component {
public:
    void OnFrame() override {
        SceneCameraManager& cameras = *Get<SceneCameraManager>();
        if (engine::Input::WasPressed("Digit2")) cameras.SetMode(cameras.panController.get(), false, true);
        if (engine::Input::WasPressed("Digit3")) cameras.SetMode(cameras.orbitController.get(), false, true);
    }
};

constexpr float PHONE_WIDTH = 480, OPTION_WIDTH = 92;

void MakeSunPresets() {
    using namespace engine::build;
    engine::SceneObject& canvas = engine::Canvas::Make("Sun presets");
    const bool isPhone = engine::Host::Current().display.Shape().size.x < PHONE_WIDTH;
    const int columns = isPhone ? 3 : 5;
    Piece row = Grid(canvas, columns).Width(static_cast<float>(columns) * OPTION_WIDTH);
    row.Pin(engine::Align::Bottom, {0, 12}).Gap(4);
    auto& group = row.Add<engine::ToggleGroup>();
    for (const auto& [mode, name, icon] :
         {std::tuple{LightMode::dawn, "Amanecer", "sun-horizon"}, {LightMode::sunny, "Soleado", "sun"},
          {LightMode::cloudy, "Nublado", "cloud"}, {LightMode::sunset, "Atardecer", "sun-horizon"},
          {LightMode::night, "Noche", "moon-stars"}}) {
        auto& toggle = Option(row, name, icon).Get<engine::Toggle>().SetGroup(&group);
        toggle.onChange.Add(&toggle, [chosen = mode](bool isOn) {
            if (isOn) app::WorldManager::Instance()->m_dirLightController->SetLightMode(chosen);
        });
    }
}

}  // namespace

void OpenHome() {
    app::WorldManager::Instance()->CreateSceneHierarchy();
    SceneCameraManager& cameras = app::MakeScenery();
    cameras.SetMode(cameras.panController.get(), false, false);
    cameras.Owner().Add<ViewKeys>();
    MakeSunPresets();

    engine::Scene::Make<Visitor>("Visitor");
    engine::SceneObject& core = engine::Scene::Create("GameManager");
    core.Add<app::WebApi>();
    core.Add<app::GameManager>().sceneCameraManager = cameras;
}

}  // namespace showroom
