// Keeps the application from using up the device's memory.
#pragma once

#include <functional>

#include "app/core/service.h"
#include "engine/time/promise.h"

namespace app {

class MemoryUsage : public Service<MemoryUsage> {
public:
    // To be asked before anything is made that takes memory. Once too much is taken the answer stays "no"
    // until somebody has read and closed the alert.
    bool IsThereAvailableMemory();
    void ShowMemoryUsagePopup(std::function<void()> onClosedPopup, bool isSceneLoading);

    // Of the memory that there is, in whole percents; 0 where nobody tells.
    float GetMemoryUsagePercentage() const;

    // Destroys the pooled assets that the project doesn't use: all at once, or a few every frame.
    engine::Promise<> ReleaseUnusedResourcesFromMemory(bool releaseAll);

private:
    bool _isMemoryAvailable = true;
};

}  // namespace app
