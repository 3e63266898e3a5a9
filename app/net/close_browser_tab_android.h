// Reports the end of a visit when the application is put away or its page is closed.
#pragma once

#include <utility>

#include "app/net/usage_metrics.h"
#include "engine/object/component.h"

namespace app {

class CloseBrowserTabAndroid : public engine::Component {
public:
    void ActiveListener() { isAvailableToListenCloseEvent = true; }  // somebody has signed in

    void OnPaused(bool paused) override {
        // What closes while it is hidden is put away twice.
        const bool wasAway = std::exchange(isAway, paused);
        if (paused && !wasAway && isAvailableToListenCloseEvent) UsageMetrics::Logout();
    }

private:
    bool isAway = false;
    bool isAvailableToListenCloseEvent = false;
};

}  // namespace app
