// The demo home: /showroom?home. To take pictures of it, the address may also name a view from inside, which
// follows it when it changes: /showroom?home&look=x,y,z,azimuth,down,angle,light, in metres and degrees.
// Nothing is drawn while `look` is empty, so that a slow machine has the home sooner.
#include <emscripten.h>

#include <array>

#include "app/game_manager.h"
#include "app/home/world_manager.h"
#include "app/net/web_api.h"
#include "app/projects/project_file.h"
#include "app/projects/scene_entity_data_builder.h"
#include "app/ui/events/popup_events.h"
#include "app/view/cameras/fps_camera_controller.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/pan_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/scenery.h"
#include "engine/graphics/camera.h"
#include "web/showroom/showroom.h"

namespace showroom {

using app::SceneCameraManager;

// Also true for an empty `look=`. `NumberOfLook` splits the value without checking that there is
// one, so it may be called only after this has said yes. Parts that are absent or aren't numbers
// come back as 0.
EM_JS(int, HasLook, (), { return new URLSearchParams(location.search).has("look"); })
EM_JS(float, NumberOfLook, (int index),
      { return Number(new URLSearchParams(location.search).get("look").split(",")[index]) || 0; })

namespace {

using Look = std::array<float, 7>;

// Puts the camera at the given place in first-person mode and sets the hour's light. It can be
// called again for each new look.
void LookFromInside(const Look& look) {
    const auto& [x, y, z, azimuth, down, angle, light] = look;
    const auto wanted = static_cast<app::LightMode>(light);
    auto& sun = *app::Scenery::Instance().m_dirLightController;
    // A look that differs only in its place leaves the light alone.
    if (sun.GetLightMode() != wanted) sun.SetLightMode(wanted);
    SceneCameraManager& cameras = *SceneCameraManager::mainCamera->Get<SceneCameraManager>();
    cameras.fpsController->SetTransform({{x, y, z}, {}});
    cameras.SetMode(cameras.fpsController.get(), false, false);
    // The pose is written after `SetMode`, so that it holds whatever the change of mode did to the
    // camera. `down` turns about x and `azimuth` about y.
    cameras.Pose().SetPosition({x, y, z});
    cameras.Pose().SetEulerAngles({down, azimuth, 0});
    engine::Camera& camera = *cameras.Get<engine::Camera>();
    camera.SetPhysical(false);
    camera.SetFieldOfView(angle);
    // Undoes the stop that `OpenHome` put on drawing when it found a `look`.
    camera.SetDrawing(true);
}

// Goes the way of every visitor, and takes the demo home where others choose a project.
class Visitor : public engine::Component {
public:
    // Listens from its creation on, and `OpenHome` makes it before the parts that open popups, so
    // that the first one isn't missed.
    void OnCreated() override { app::UIEvents::OnPopupOpen.Add(this, &Visitor::Answer); }
    void OnFrame() override {
        // Waits for the finished home, then reads the address anew in each frame.
        if (!isHomeThere || !HasLook()) return;
        Look wanted;
        for (size_t i = 0; i < wanted.size(); ++i) wanted[i] = NumberOfLook(static_cast<int>(i));
        // Acts only on a change. `look` starts as seven zeros, so an empty value, which reads as
        // seven zeros too, counts as no change and the camera stays off. Since `NumberOfLook`
        // turns NaN into 0, the comparison can't differ from itself in every frame.
        if (wanted != look) LookFromInside(look = wanted);
    }

private:
    void Answer(app::PopupType popup, const std::string&, const std::string&, const app::Options&) {
        if (popup == app::PopupType::LOGIN) {
            app::WebApi::Instance()->LoginToServer("demo@zelmora.local", "zelmora-demo");
        } else if (popup == app::PopupType::PROJECT_SELECTOR) {
            // The answers come later and use `this`, so the visitor has to stay alive until the
            // home is built.
            app::WebApi::Instance()->GetFileById(
                "demo-home", [this](const std::optional<engine::Bytes>& file) {
                    // A file that didn't come is read as empty bytes, which leaves one path for
                    // errors.
                    const auto project = app::ReadProjectFile(file.value_or(engine::Bytes()));
                    if (!project) return engine::Log::Error(project.error);
                    builder.BuildSceneEntity(*project).Then([this] {
                        isHomeThere = true;
                        engine::Log::Info("The home stands");
                    });
                });
        }
    }

    // A member and not a local, because the building may go on after the callback that started it
    // has returned.
    app::SceneEntityDataBuilder builder;
    bool isHomeThere = false;
    Look look{};
};

}  // namespace

void OpenHome() {
    app::WorldManager::Instance()->CreateSceneHierarchy();
    SceneCameraManager& cameras = app::MakeScenery();
    cameras.SetMode(cameras.panController.get(), false, false);
    // With a `look` the camera rests until `LookFromInside` wakes it, and there is no bar in the
    // picture. Without one the visitor gets the controls.
    HasLook() ? cameras.Get<engine::Camera>()->SetDrawing(false) : MakeHomeControls();

    engine::Scene::Make<Visitor>("Visitor");
    engine::SceneObject& core = engine::Scene::Create("GameManager");
    core.Add<app::WebApi>();
    core.Add<app::GameManager>().sceneCameraManager = cameras;
}

}  // namespace showroom
