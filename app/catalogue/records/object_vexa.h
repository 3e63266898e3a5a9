// A box of the user's own size, such as a shelf or a panel. These records are part of the application, and of
// the projects that use them.
#pragma once

#include "app/catalogue/records/object_json.h"

namespace app {

struct DescriptionInfo {
    engine::OptionalText description;
    Localization descriptionLanguage;  // keys of the localisation table
    float wallAssetHeight = 0;         // in millimetres
    engine::Vector3 dimensions;        // in metres: length, height, depth

    ZELMORA_DESCRIBE(DescriptionInfo, "AssetsJson.DescriptionInfo") {
        ZELMORA_FIELDS(description, descriptionLanguage, wallAssetHeight, dimensions)
    }
};

struct ObjectVexa {
    engine::OptionalText _id;
    engine::OptionalText name;
    LocalizationName nameLanguage;   // keys of the localisation table
    engine::OptionalText type;       // "cubo suelo", "cubo techo" or "cubo pared"
    engine::OptionalText thumbnail;  // name of a built-in picture
    engine::OptionalText icon;
    DescriptionInfo info;
    Filters filter;
    engine::OptionalText brand;

    ZELMORA_DESCRIBE(ObjectVexa, "AssetsJson.ObjectVexa"){
        ZELMORA_FIELDS(_id, name, nameLanguage, type, thumbnail, icon, info, filter, brand)}

    // In the user's language when the table has it.
    std::string GetNameLanguage() const;
    std::string GetDescriptionLanguage() const;
};

struct VexaAssetList {
    ObjectVexaList objectVexa;

    ZELMORA_RECORD(VexaAssetList, objectVexa)
};

}  // namespace app
