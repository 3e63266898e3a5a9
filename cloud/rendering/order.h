// What the worker is told in its folder, checked before anything is built of it.
#pragma once

#include <filesystem>
#include <nlohmann/json.hpp>
#include <string>

namespace cloud::rendering {

using Json = nlohmann::ordered_json;

// What people read when a picture can't be made.
struct Refusal : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct Order {
    int width = 0, height = 0;
    int samplingLevel = 1;  // quality: six are a ray through each pixel, as long as there is time
    double seconds = 0;     // for everything, from the worker's start
    int threads = 1;
    std::string picture;  // its file in the folder: .jpg, or .exr for light that can be developed later
};

Order ReadOrder(const std::filesystem::path& folder);
// The home as the application describes it.
Json ReadDescription(const std::filesystem::path& folder);

}  // namespace cloud::rendering
