// Fetches what the editor needs before it can be used: the edition's settings bundles, and after the sign-in
// the catalogue.
#pragma once

#include <functional>

#include "app/core/service.h"

namespace app {

class DependenciesManager : public Service<DependenciesManager> {
public:
    // A missing bundle is replaced by what is built in.
    void DownloadSettings(std::function<void()> onDownloadCompleted);
    // Fills the DataProvider anew. Without a connection the user is asked to retry.
    void DownloadDependencies(std::function<void()> downloadedDependencies);
};

}  // namespace app
