// A box of the user's own size, such as a shelf or a panel. These records are part of the application, and of
// the projects that use them.
#pragma once

#include "app/catalogue/records/object_json.h"

namespace app {

struct DescriptionInfo {
    engine::Text description;
    Localization descriptionLanguage;  // keys of the localisation table
    float wallAssetHeight = 0;         // in millimetres
    engine::Vector3 dimensions;        // in metres: length, height, depth

    ZELMORA_DESCRIBE(DescriptionInfo, "AssetsJson.DescriptionInfo") {
        ZELMORA_FIELDS(description, descriptionLanguage, wallAssetHeight, dimensions)
    }
};

struct ObjectVexa {
    engine::Text _id;
    engine::Text name;
    LocalizationName nameLanguage;  // keys of the localisation table
    engine::Text type;              // "cubo suelo", "cubo techo" or "cubo pared"
    engine::Text thumbnail;         // name of a built-in picture
    engine::Text icon;
    DescriptionInfo info;
    Filters filter;
    engine::Text brand;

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
