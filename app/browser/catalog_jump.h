// A prepared jump to a place in the catalogue, kept until the category browser asks for it.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/catalogue/records/object_type.h"

namespace app {

struct CategoryData;

struct CatalogJump {
    std::vector<std::shared_ptr<CategoryData>> fullPath;  // from the root of the menu
    std::vector<std::string> breadcrumb;                  // one label a crumb
    std::string query;
    ObjectType objectType = ObjectType::NONE;
};

}  // namespace app
