// A sky of the catalogue: a picture all around, and the sun that goes with it.
#pragma once

#include "app/catalogue/records/material_json.h"

namespace app {

struct MaterialHdriLow {
    TextureCompression ios, android, desktop;
    engine::OptionalText sunColor;                       // "#RRGGBB"
    engine::OptionalText sun_inclination, sun_rotation;  // in degrees

    ZELMORA_RECORD(MaterialHdriLow, ios, android, desktop, sunColor, sun_inclination, sun_rotation)

    TexturePlatform GetTexturePlatform() const { return {ios, android, desktop}; }
};

struct HdriMaterialJson {
    engine::OptionalText name;
    LocalizationName nameLanguage;
    engine::OptionalText _id;
    engine::OptionalText type;  // "hdr"
    engine::OptionalText thumbnail;
    std::vector<engine::OptionalText> platform;
    MaterialHdriLow low;
    MaterialFilters filters;

    // Of the built-in sky, which has no files.
    engine::Shared<engine::Texture> m_hdriTexture;
    engine::Shared<engine::Sprite> m_thumbnail;

    ZELMORA_RECORD(HdriMaterialJson, name, nameLanguage, _id, type, thumbnail, platform, low, filters)

    std::string GetHDRINameLanguage() const;  // in the user's language when the record has it
    void GetThumbnailFilterButtonTest(ThumbnailReady onThumbnailReady) const;
};

struct HdriMaterialsFromJSon {
    HdriMaterialJsonList materialsInfo;

    ZELMORA_RECORD(HdriMaterialsFromJSon, materialsInfo)
};

}  // namespace app
