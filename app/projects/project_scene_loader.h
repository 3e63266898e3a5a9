// Fetches the lists of stored projects, and single projects with their files.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/net/records/scene_low_json.h"
#include "engine/host.h"
#include "engine/time/promise.h"

namespace app {

using SceneRecord = std::shared_ptr<SceneLowJSon>;
using SceneRecords = std::vector<SceneRecord>;

struct OpenedProject {
    SceneRecord record;
    engine::Bytes file;
};

enum class ProjectList { OWN, TEAM, DEMOS, RENDERS, TEAM_RENDERS };

// The loading overlay is up until an answer is there. A rejection's reason is for the user.
class ProjectSceneLoader {
public:
    // In the server's order; the user's own begin with those that have saved themselves on this device.
    static engine::Promise<SceneRecords> LoadProjects(ProjectList list);
    static engine::Promise<OpenedProject> LoadProjectById(const std::string& code);  // as people type it
    static engine::Promise<SceneRecord> GetSceneLowJsonById(const std::string& id);
    static engine::Promise<OpenedProject> LoadFile(const SceneRecord& record);
    static void ShowWaiting(int tasks = 1);
};

}  // namespace app
