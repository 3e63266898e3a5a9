// Names of the catalogue's records, for headers that only pass them on.
#pragma once

#include <memory>
#include <vector>

namespace app {

struct ObjectJson;
struct MaterialJson;
struct HdriMaterialJson;
struct ObjectVexa;

// Records are shared by everybody who reads them and never copied.
using ObjectJsonList = std::vector<std::shared_ptr<ObjectJson>>;
using MaterialJsonList = std::vector<std::shared_ptr<MaterialJson>>;
using HdriMaterialJsonList = std::vector<std::shared_ptr<HdriMaterialJson>>;
using ObjectVexaList = std::vector<std::shared_ptr<ObjectVexa>>;

}  // namespace app
