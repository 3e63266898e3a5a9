// The demo home, or another, in an application of its own, which describes it as it would for the render
// service.
#pragma once

#include <nlohmann/json.hpp>

#include "app/projects/scene_entity_data_builder.h"
#include "app/view/light/light_mode.h"
#include "cloud/server.h"
#include "headless/application.h"
#include "headless/test_folder.h"

namespace cloud::rendering {

class DemoHome {
public:
    const headless::TestFolder data;  // of the cloud that it is fetched from

    // `onDraw` hears all that the screen shows: at first a walk.
    explicit DemoHome(const headless::Display::Watcher& onDraw = {},
                      const std::filesystem::path& recipe = ZELMORA_CONTENT "/projects/demo_home.json");

    void LookFromAbove();  // as 3D shows the home first
    void WaitFor(app::LightMode hour, const std::string& sky);
    // From where a render in content/accounts/renders.json was taken, at its hour of the day; without a
    // place, as the screen shows the home.
    std::string Describe(const nlohmann::ordered_json& render);

private:
    Server server;
    headless::Application application;
    app::SceneEntityDataBuilder builder;
};

}  // namespace cloud::rendering
