// Which catalogue records a part of a stored project needs.
#pragma once

#include <string>
#include <vector>

#include "app/catalogue/catalogue_fwd.h"
#include "app/home/records/records_fwd.h"

namespace app {

struct AssetMaterialData {
    explicit AssetMaterialData(const CeilingData& ceiling);
    explicit AssetMaterialData(const FloorData& floor);
    explicit AssetMaterialData(const WallData& wall);  // with the objects on it
    explicit AssetMaterialData(const Object3dData& object);

    std::vector<std::string> Asset3dIdentifiers;  // of products, each once
    std::vector<std::string> MaterialsId;         // of the room's surfaces, each once

    // Those that the catalogue has.
    ObjectJsonList FindObjectJsonById() const;
    MaterialJsonList FindMaterialJsonsById() const;
};

}  // namespace app
