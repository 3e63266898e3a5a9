/*
 * Runs an engine frame by frame on a clock that it moves itself, so its seconds are those of the
 * engine and not real ones.
 */
#include "headless/application.h"

#include <cmath>

namespace headless {

static constexpr double FRAME = 1.0 / 60;

Application::Application(const std::function<void()>& start, std::filesystem::path folder)
    : ownFolder(folder.empty() ? std::make_unique<TestFolder>() : nullptr),
      storage(ownFolder ? ownFolder->path : std::move(folder)),
      engine(engine::Host{display, network, storage, device}) {
    if (start) start();
}

void Application::Frames(int count) {
    for (int i = 0; i < count; ++i) {
        device.now += FRAME;
        engine.Frame();
    }
}

void Application::Seconds(double seconds) {
    // Rounded up: 0.02 seconds are 1.2 frames, so two run.
    Frames(static_cast<int>(std::ceil(seconds / FRAME)));
}

bool Application::Until(const std::function<bool()>& condition, double seconds) {
    // Asked before the first frame, so a condition that already holds costs none.
    for (const double end = device.now + seconds; !condition(); Frames()) {
        if (device.now > end) return false;
    }
    return true;
}

}  // namespace headless
