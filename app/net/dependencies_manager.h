// Fetches what the editor needs before it can be used: the edition's settings bundles, and after the sign-in
// the catalogue with the server's settings.
#pragma once

#include <functional>

#include "app/core/service.h"

namespace app {

class DependenciesManager : public Service<DependenciesManager> {
public:
    static constexpr int PARTS = 8;  // the requests that bring the catalogue

    // A missing bundle is replaced by what is built in.
    void DownloadSettings(std::function<void()> onDownloadCompleted);
    // Fills the DataProvider anew, and installs the settings. What doesn't come as it should, the user may
    // have asked for again or go on without.
    void DownloadDependencies(std::function<void()> downloadedDependencies);
};

}  // namespace app
