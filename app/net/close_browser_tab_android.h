// Reports the end of a visit when the application is put away or its page is closed.
#pragma once

#include "app/net/usage_metrics.h"
#include "engine/object/component.h"

namespace app {

class CloseBrowserTabAndroid : public engine::Component {
public:
    void ActiveListener() { isAvailableToListenCloseEvent = true; }  // somebody has signed in

    void OnPaused(bool paused) override {
        if (paused && isAvailableToListenCloseEvent) UsageMetrics::Logout();
    }

private:
    bool isAvailableToListenCloseEvent = false;
};

}  // namespace app
