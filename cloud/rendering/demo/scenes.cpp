// Describes the demo home as the application does, once for each render in content/accounts/renders.json:
//     demo_scenes FOLDER
// writes FOLDER/ID/scene.json.
#include <fstream>
#include <iostream>

#include "app/application.h"
#include "app/net/accounts/credentials.h"
#include "app/projects/scene_entity_data_builder.h"
#include "app/render/scene_data_builder.h"
#include "app/ui/popups/popup_events.h"
#include "app/ui/walk/fps_drag_and_drop.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/light/directional_light_controller.h"
#include "app/world_manager.h"
#include "cloud/demo_home.h"
#include "cloud/test_cloud.h"
#include "engine/graphics/camera.h"
#include "engine/io/record_json.h"
#include "headless/application.h"

namespace {

using Json = nlohmann::ordered_json;

// Names are relative to the content folder. An unreadable file gives an empty string, at which
// Json::parse throws.
std::string Read(const std::string& name) {
    std::ifstream file(std::string(ZELMORA_CONTENT) + "/" + name);
    return {std::istreambuf_iterator<char>(file), {}};
}

// The caller must have set the application's network home before this, because the start signs in
// there. The builder comes from the caller too, so that it outlives this function together with
// the home it built.
void OpenDemoHome(headless::Application& application, app::SceneEntityDataBuilder& builder) {
    const engine::Object listener;
    bool isReady = false;
    app::UIEvents::OnPopupOpen.Add(&listener, [&](app::PopupType popup, auto&, auto&, auto&) {
        // Other popups may open before or after the project selector; once it was seen, the answer
        // stays true.
        isReady = isReady || popup == app::PopupType::PROJECT_SELECTOR;
    });
    const cloud::Options account;
    // Has to come before the start, which signs in with what is remembered.
    app::CredentialsData{account.demoEmail, account.demoPassword}.Remember();
    app::Start();
    // Waiting ends as soon as the selector opens; only when the limit of 60 runs out does the
    // program give up, before any folder is written.
    if (!application.Until([&] { return isReady; }, 60)) throw std::runtime_error("Nobody could sign in");
    const auto boxes = engine::ReadFlatJson<app::VexaAssetList>(Read("settings/boxes.json"));
    const Json recipe = Json::parse(Read("projects/demo_home.json"));
    builder.BuildSceneEntity(cloud::MakeHome(recipe, boxes->objectVexa));
    application.Seconds(20);  // until the last product stands
    // The selector that signalled readiness is still among the popups, and the walk should begin
    // without them.
    app::UIEvents::Trigger_PopupKillAll();
    app::FPSDragAndDrop::ActivateWalkMode();
    application.Seconds(5);
}

// What the render service would get from somebody who stands there.
std::string Describe(const Json& render) {
    // Sets the light and the camera of the running application first and generates the scene
    // afterwards, since the scene is taken from that state. Each call sets all of it anew, so the
    // order of the renders does not matter for the view.
    const Json& look = render.at("look");
    // A place is required here: `at` throws when the look has no `from`, and the conversion throws
    // when it holds fewer than three numbers.
    const auto from = look.at("from").get<std::array<float, 3>>();
    const bool isPanorama = render.at("renderImageTypeName") == "image360";
    app::WorldManager::Instance()->m_dirLightController->SetLightMode(look.at("light").get<app::LightMode>());
    engine::SceneObject& eye = *app::SceneCameraManager::mainCamera;
    eye.pose.SetPosition({from[0], from[1], from[2]});
    // Down is the turn about x and azimuth the turn about y; the zero keeps the horizon level.
    eye.pose.SetEulerAngles({look.at("down"), look.at("azimuth"), 0});
    eye.Get<engine::Camera>()->SetFieldOfView(look.at("angle"));
    auto scene = app::SceneDataBuilder::GenerateSceneData(
        {.name = render.at("name").get<std::string>(),
         .imageType = isPanorama ? app::RenderImageType::image360 : app::RenderImageType::imageView});
    // Fields without a value are left out instead of being written as null.
    return engine::WriteJson(scene, engine::Nulls::Skip);
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 2) {
        std::cerr << "Usage: demo_scenes FOLDER\n";
        return 2;
    }
    // Declared before the application, so that the cloud is up before the application needs its
    // address and is taken down only after the application is gone.
    const cloud::TestCloud cloud;
    headless::Application application;
    application.network.home = cloud.address;
    app::SceneEntityDataBuilder builder;
    OpenDemoHome(application, builder);
    // The loop keeps the parsed list alive until it ends, so the references to its entries stay
    // valid.
    for (const Json& render : Json::parse(Read("accounts/renders.json"))) {
        const auto folder = std::filesystem::path(arguments[1]) / render.at("_id").get<std::string>();
        std::filesystem::create_directories(folder);
        // The stream is a temporary, closed at the end of the statement, so each scene is complete
        // on disk before the next is begun.
        std::ofstream(folder / "scene.json") << Describe(render);
    }
}
