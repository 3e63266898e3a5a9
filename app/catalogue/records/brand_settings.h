// The brands whose products the catalogue shows.
#pragma once

#include "engine/io/record.h"

namespace app {

struct BrandData {
    engine::OptionalText brandID;  // compared with ObjectJson::brand, whatever the case of its letters
    engine::OptionalText brandName;
    engine::OptionalText iconURL;  // a path on the file storage

    ZELMORA_RECORD(BrandData, brandID, brandName, iconURL)
};

struct BrandSettings {
    std::vector<BrandData> brands;

    ZELMORA_RECORD(BrandSettings, brands)
};

}  // namespace app
