// An engine without a screen, in one line of a test:
//     headless::Application application(app::Start);
#pragma once

#include <filesystem>
#include <functional>
#include <memory>

#include "engine/engine.h"
#include "headless/device.h"
#include "headless/display.h"
#include "headless/network.h"
#include "headless/storage.h"
#include "headless/test_folder.h"

namespace headless {

class Application {
public:
    // Without a start the scene is empty. Without a folder nothing outlives the application.
    explicit Application(const std::function<void()>& start = {}, std::filesystem::path folder = {});

    // Each frame advances the clock by a sixtieth of a second.
    void Frames(int count = 1);
    void Seconds(double seconds);
    // Frames until something has come about; false when it hasn't after so many seconds on the clock.
    bool Until(const std::function<bool()>& condition, double seconds = 10);

private:
    std::unique_ptr<TestFolder> ownFolder;

public:
    Display display;
    Network network;
    Storage storage;
    Device device{network};
    engine::Engine engine;
};

}  // namespace headless
