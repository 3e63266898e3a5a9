// A product of the catalogue: furniture, decoration, a lamp, or a door, a window and whatever else is built
// in. Class and field names are those of the server's documents.
#pragma once

#include "app/catalogue/catalogue_fwd.h"
#include "app/catalogue/records/localized_names.h"
#include "engine/io/record.h"

namespace app {

struct Dimensions {  // in millimetres
    float height = 0, length = 0, width = 0;

    ZELMORA_RECORD(Dimensions, height, length, width)
};

struct Info {
    engine::OptionalText description;
    Localization descriptionLanguage;
    Dimensions dimensions;
    Dimensions newDimensions;   // of scalable doors and windows
    Dimensions BBdimensions;    // of the bounding box; 0 where it isn't given
    float wallAssetHeight = 0;  // above the floor, in millimetres; 0 when it isn't given

    ZELMORA_RECORD(Info, description, descriptionLanguage, dimensions, newDimensions, BBdimensions,
                   wallAssetHeight)
};

struct Filters {
    engine::OptionalText brandProvider_id;      // the brand as people read and search it
    std::vector<engine::OptionalText> subType;  // Spanish category words, the main kind first
    std::vector<engine::OptionalText> roomType;

    ZELMORA_DESCRIBE(Filters, "AssetsJson.Filters") { ZELMORA_FIELDS(brandProvider_id, subType, roomType) }
};

struct Low {
    engine::OptionalText model3D_id;                  // shared by the variants of a model
    std::vector<engine::OptionalText> materials_ids;  // one for each part of the mesh
    MaterialJsonList materialJson;                    // those records; null until each is found
    bool mainVariant = false;                         // shown for all variants of its model

    ZELMORA_RECORD(Low, model3D_id, materials_ids, mainVariant)
};

struct SnapPoint {  // in metres, in the object's own frame
    float x = 0, y = 0, z = 0;

    ZELMORA_RECORD(SnapPoint, x, y, z)
};

struct ObjectJson {
    engine::OptionalText _id;
    engine::OptionalText name;
    LocalizationName nameLanguage;
    engine::OptionalText type;                   // "object" or "constructiveObject"
    engine::OptionalText thumbnail, turntable;   // ids of files: a picture, and an archive of pictures
    std::vector<engine::OptionalText> platform;  // this product shows what lists "home"
    Info info;
    Filters filters;
    Low low;
    std::vector<SnapPoint> snapPoints;
    engine::OptionalText brand;  // the key for stock and brand filters
    bool isAvailable = true;     // as the retailer's stock says

    ZELMORA_RECORD(ObjectJson, _id, name, nameLanguage, type, thumbnail, turntable, platform, info, filters,
                   low, snapPoints, brand)

    // In the user's language when the record has it.
    std::string GetNameLanguage() const;
    std::string GetDescriptionLanguage() const;

    // In millimetres.
    float GetHeight() const;
    float GetLength() const;
    float GetWidth() const;
    // The same, but scalable doors and windows have the size that the user gave them.
    float GetNewHeight() const;
    float GetNewLength() const;
    float GetNewWidth() const;

    bool IsScalable() const;  // a door or window in any size that the user wants
    bool IsConstructive() const { return type == "constructiveObject"; }  // homes are built with it
    bool IsForSale() const;  // furniture is; props and what homes are built with aren't

    std::vector<engine::Vector3> GetSnapPoints() const;
    std::string GetSceneName() const;  // of its objects in the scene

    // The other records of its model.
    int GetNumberOfAssetVariants() const;
    ObjectJsonList GetAssetVariants() const;

    // A record of its own for a door or window of the user's size: the catalogue's has none.
    std::shared_ptr<ObjectJson> InSize(const Dimensions& size) const;

private:
    friend struct ObjectsFromJSon;

    float Size(float Dimensions::*side) const;
    float NewSize(float Dimensions::*side) const;
    ObjectJsonList Share(const std::vector<ObjectJson*>& some) const;

    // Of a main variant all others, of any other its main variant. They live as long as any record of the
    // model is in use: whoever holds one holds `model`, which owns them all.
    std::vector<ObjectJson*> variants;
    std::weak_ptr<const ObjectJsonList> model;
};

}  // namespace app
