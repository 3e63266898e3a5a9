// Orders the demo account's renders from the worker: demo_orders FOLDER makes a folder in it for each render
// in content/accounts/renders.json.
#include <fstream>
#include <iostream>
#include <thread>

#include "cloud/rendering/demo/demo_home.h"

using Json = nlohmann::ordered_json;

int main(int count, char** arguments) {
    if (count != 2) {
        std::cerr << "Usage: demo_orders FOLDER\n";
        return 2;
    }
    std::ifstream renders(std::string(ZELMORA_CONTENT) + "/accounts/renders.json");
    // One home serves all renders, as opening it means signing in and building everything. Camera
    // and light therefore carry over from one render to the next unless its look sets them.
    cloud::rendering::DemoHome home;
    for (const Json& render : Json::parse(renders)) {
        const std::string id = render.at("_id");
        const auto folder = std::filesystem::path(arguments[1]) / id;
        std::filesystem::create_directories(folder);
        std::ofstream(folder / "scene.json") << home.Describe(render);
        // The mere presence of `raw` counts, whatever its value.
        const bool isPanorama = render.at("renderImageTypeName") == "image360",
                   isRaw = render.at("look").contains("raw");
        // A panorama spans 360 by 180 degrees, hence 2:1; the other two sizes are 16:9. Panorama
        // is asked first, so a raw one keeps 4096 by 2048 and only its extension changes.
        const auto [width, height] = isPanorama ? std::pair(4096, 2048)
                                     : isRaw    ? std::pair(960, 540)
                                                : std::pair(1600, 900);
        // hardware_concurrency may answer 0 when the number is unknown, so at least one thread is
        // ordered.
        std::ofstream(folder / "order.json")
            << Json{{"width", width},
                    {"height", height},
                    {"samplingLevel", 150},
                    {"seconds", 240},
                    {"threads", std::max(1u, std::thread::hardware_concurrency())},
                    {"picture", id + (isRaw ? ".exr" : ".jpg")}};
    }
}
