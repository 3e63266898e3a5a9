/*
 * Runs a cloud server and the application in one process, signs in to the demo account and builds
 * a home from a recipe, then turns camera and light as asked and writes the scene out as JSON. The
 * constructor does all the waiting, so the home stands once it returns. The other methods act on
 * the application's shared camera and scenery, and what one call sets stays for the next.
 */
#include "cloud/rendering/demo/demo_home.h"

#include <cmath>
#include <fstream>

#include "app/application.h"
#include "app/frame/walk/fps_drag_and_drop.h"
#include "app/home/records/scene_entity_data.h"
#include "app/home/render_nodes/render_view.h"
#include "app/home/world_manager.h"
#include "app/net/accounts/credentials.h"
#include "app/render/scene_data_builder.h"
#include "app/ui/events/popup_events.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/scenery.h"
#include "cloud/demo_home.h"
#include "engine/graphics/camera.h"
#include "engine/io/record_json.h"

namespace cloud::rendering {
namespace {

// Gives an empty string when the file can't be opened; for the recipe, the JSON parser then
// throws.
std::string ReadFile(const std::filesystem::path& name) {
    std::ifstream file(name);
    return {std::istreambuf_iterator<char>(file), {}};
}

Options In(const std::filesystem::path& data) {
    Options options;
    options.data = data;
    options.passwordPasses = 1;
    return options;
}

}  // namespace

// The members' order in the class matters: the data folder exists before the server that is given
// its path, and on destruction the application goes before the server, and the server before the
// folder.
DemoHome::DemoHome(const headless::Display::Watcher& onDraw, const std::filesystem::path& recipe)
    : server(In(data.path)) {
    application.display.shape = {.size = {1600, 900}, .safeArea = {0, 0, 1600, 900}, .pixelRatio = 1};
    application.display.onDraw = onDraw;
    // Start gives the port, which has to be known here before the application starts and looks for
    // its cloud.
    application.network.home = "http://localhost:" + std::to_string(server.Start());
    const engine::Object listener;
    bool isReady = false;
    // The project selector opening is taken as the sign that signing in worked. The `||` keeps the
    // answer once given, whatever popups follow.
    app::UIEvents::OnPopupOpen.Add(&listener, [&](app::PopupType popup, auto&, auto&, auto&) {
        isReady = isReady || popup == app::PopupType::PROJECT_SELECTOR;
    });
    // Default options name the same demo account as the server's, since In changes neither email
    // nor password. The credentials are stored before the start so that the application finds
    // them.
    const Options account;
    app::CredentialsData{account.demoEmail, account.demoPassword}.Remember();
    app::Start();
    if (!application.Until([&] { return isReady; }, 60)) throw std::runtime_error("Nobody could sign in");

    const auto boxes =
        engine::ReadFlatJson<app::VexaAssetList>(ReadFile(ZELMORA_CONTENT "/settings/boxes.json"));
    builder.BuildSceneEntity(MakeHome(nlohmann::ordered_json::parse(ReadFile(recipe)), boxes->objectVexa));
    application.Seconds(20);  // until the last product stands
    // Clears away the project selector, among others, before the walk begins.
    app::UIEvents::Trigger_PopupKillAll();
    app::FPSDragAndDrop::ActivateWalkMode();
    application.Seconds(5);
}

void DemoHome::LookFromAbove() {
    auto& cameras = *app::SceneCameraManager::mainCamera->Get<app::SceneCameraManager>();
    cameras.SetMode(cameras.orbitController.get(), false, false);
}

void DemoHome::WaitFor(app::LightMode hour, const std::string& sky) {
    auto& daylight = *app::Scenery::Instance().m_dirLightController;
    daylight.SetLightMode(hour);
    // Fetched after the hour is set, and handed back with only its sky replaced.
    const auto record = daylight.GetData();
    record->hdrToggleId = sky;
    daylight.ConfigureDirectionalLight(record);
    application.Seconds(2);  // until the sky's picture is there
}

std::string DemoHome::Describe(const nlohmann::ordered_json& render) {
    const auto& look = render.at("look");
    app::Scenery::Instance().m_dirLightController->SetLightMode(look.at("light").get<app::LightMode>());
    engine::SceneObject& eye = *app::SceneCameraManager::mainCamera;
    engine::Camera& lens = *eye.Get<engine::Camera>();
    // Without a place the camera stays where it is, which may be where an earlier call put it. The
    // angles and the field of view are read only together with a place.
    if (look.contains("from")) {
        const auto from = look.at("from").get<std::array<float, 3>>();
        eye.pose.SetPosition({from[0], from[1], from[2]});
        eye.pose.SetEulerAngles({look.at("down"), look.at("azimuth"), 0});
        lens.SetFieldOfView(look.at("angle"));
    }
    const bool isPanorama = render.at("renderImageTypeName") == "image360";
    const auto scene = app::SceneDataBuilder::GenerateSceneData(
        {.name = render.at("name").get<std::string>(),
         .imageType = isPanorama ? app::RenderImageType::image360 : app::RenderImageType::imageView,
         .resolution = {1600, 900}});
    // All that the screen shows, not only the frame on it.
    auto& camera = dynamic_cast<app::RenderCameraGroupNode&>(*scene->sceneTree.root->children.front());
    // The film is sized so that focal length and film give the lens's vertical angle: at a focal
    // length of 35 and 60 degrees, 2 * 35 * tan(30°) is about 40.4 high, and 16:9 makes it about
    // 71.8 wide. The shape matches the 1600 by 900 display.
    camera.filmHeight = 2 * camera.focalLength * std::tan(lens.FieldOfView() / 2 * engine::RADIANS);
    camera.filmWidth = camera.filmHeight * 16 / 9;
    return engine::WriteJson(scene, engine::Nulls::Skip);
}

}  // namespace cloud::rendering
