// Asks for the name under which a project is stored.
#pragma once

#include <optional>
#include <string>

#include "engine/host.h"
#include "engine/time/promise.h"

namespace app {

struct NamedProject {
    std::string name;
    // What only development builds offer, to the owner of the catalogue:
    bool isDemo = false, inProduction = false;
    engine::Bytes thumbnail = {};  // empty: a picture of the scene
};

struct NameAnswer {
    std::optional<NamedProject> project;
    bool isRefused = false;  // "No guardar", rather than the cross
};

engine::Promise<NameAnswer> AskForProjectName(const std::string& message = {});  // why it is needed now

}  // namespace app
