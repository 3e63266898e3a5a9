// The demo home: a project made from the recipe in content/projects/, for everybody to open.
#pragma once

#include <filesystem>
#include <memory>
#include <nlohmann/json.hpp>

#include "app/home/records/scene_entity_data.h"

namespace cloud {

struct Service;

// Throws when the recipe is unsound.
std::shared_ptr<app::SceneEntityData> MakeHome(const nlohmann::ordered_json& recipe,
                                               const app::ObjectVexaList& boxes);

// Stores the demo home anew when its recipe has changed. It belongs to nobody, so nobody can overwrite it.
void FillDemoHome(Service& service);

}  // namespace cloud
