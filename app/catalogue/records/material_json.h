// A material of the catalogue: for objects, or for floors, walls and mouldings; paints bring their palette.
#pragma once

#include <optional>

#include "app/catalogue/assets/entity_size.h"
#include "app/catalogue/assets/texture_platform.h"
#include "app/catalogue/assets/thumbnail.h"
#include "app/catalogue/catalogue_fwd.h"
#include "app/catalogue/records/localized_names.h"
#include "app/catalogue/records/record_index.h"

namespace app {

struct ColorsJson {
    engine::OptionalText color;         // "#RRGGBB"
    engine::OptionalText name;          // or empty
    engine::OptionalText reference_id;  // the paint in this colour, for renders

    ZELMORA_RECORD(ColorsJson, color, name, reference_id)
};

// Numbers are texts with a decimal point; an empty one leaves the material as it is, but for normal_value.
struct MaterialLow {
    engine::OptionalText renderingMode;  // "opaque", "cutout", "fade" or "transparent"
    engine::OptionalText albedoColor;    // "#RRGGBB"
    engine::OptionalText metallic_value, roughness_value;
    engine::OptionalText normal_value;               // empty: 0.5
    engine::OptionalText tiling_value;               // along both axes
    std::vector<engine::OptionalText> offset_value;  // exactly two, or it is ignored
    engine::OptionalText alpha_cutout;
    TexturePlatform normal, albedo, roughness, metallic, emissor;
    std::vector<ColorsJson> colors;

    ZELMORA_RECORD(MaterialLow, renderingMode, albedoColor, metallic_value, roughness_value, normal_value,
                   tiling_value, offset_value, alpha_cutout, normal, albedo, roughness, metallic, emissor,
                   colors)
};

struct MaterialFilters {
    std::vector<engine::OptionalText> subType;  // Spanish category words

    ZELMORA_RECORD(MaterialFilters, subType)
};

struct MaterialJson {
    engine::OptionalText name;
    LocalizationName nameLanguage;
    engine::OptionalText _id;
    engine::OptionalText type;                   // "material" for objects, "constructiveMaterial" for rooms
    engine::OptionalText thumbnail;              // id of a picture file
    std::vector<engine::OptionalText> platform;  // this product shows what lists "home"
    std::optional<MaterialLow> low;              // without it no material can be made
    MaterialFilters filters;
    engine::OptionalText baseboard_id;  // the baseboard material that goes with a floor

    EntitySize materialSize = EntitySize::Large;  // whose textures this record stands for

    ZELMORA_RECORD(MaterialJson, name, nameLanguage, _id, type, thumbnail, platform, low, filters,
                   baseboard_id)

    std::string GetMaterialNameLanguage() const;  // in the user's language when the record has it
    void GetThumbnailFilterButtonTest(ThumbnailReady onThumbnailReady) const;

    // The same material for the same size class.
    bool operator==(const MaterialJson& other) const {
        return _id == other._id && materialSize == other.materialSize;
    }
};

struct MaterialsFromJSon {
    MaterialJsonList materialsInfo;

    ZELMORA_RECORD(MaterialsFromJSon, materialsInfo)

    std::shared_ptr<MaterialJson> Find(const std::string& id) const { return byId.Find(materialsInfo, id); }

private:
    RecordIndex<MaterialJson> byId;
};

}  // namespace app
