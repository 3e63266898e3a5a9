// Records of the asset store, which keeps everything people make: projects, pictures, renders, purchases.
#pragma once

#include "engine/io/http.h"
#include "engine/io/record.h"

namespace app {

// Any stored record. Kinds with more to say derive from it and send a form of their own.
struct AssetData {
    engine::OptionalText _id;  // empty until it is stored
    engine::OptionalText name;
    engine::OptionalText file;     // what its file is called
    engine::OptionalText fileUrl;  // where the file can be fetched, or sent after a change
    engine::OptionalText type;
    engine::OptionalText thumbnailId;  // another asset

    virtual ~AssetData() = default;
    virtual engine::Http::Fields GetDataForm() const;

    ZELMORA_RECORD(AssetData, _id, name, file, fileUrl, type, thumbnailId)
};

// A designer's file for a product.
struct FileFormAssetData : AssetData {
    engine::OptionalText productID, price, promotionPrice;
    engine::OptionalText author;  // a user's id, where the service tells it

    engine::Http::Fields GetDataForm() const override;

    ZELMORA_DERIVED_RECORD(FileFormAssetData, AssetData, productID, price, promotionPrice, author)
};

// Which assets to list; what is empty doesn't matter.
struct AssetDataQuery {
    std::string shared = "0", type, limit, offset, authorFilter;

    static AssetDataQuery AllOf(const std::string& type);
    std::string GetQuery() const;  // from the question mark on
};

// The answer to a change: where the asset's file goes. Both are absent when the change has failed.
struct AssetDataResponse {
    engine::OptionalText _id, fileUrl;
    std::string failure;  // an error text of ServerEndpointCall

    ZELMORA_RECORD(AssetDataResponse, _id, fileUrl)
};

// The present time as forms of assets have it: hours go from 1 to 12, and nothing says which half of the day
// it is.
std::string AssetFormDate();

struct AssetFileInfoData {
    engine::OptionalText kind, id, selfLink, mediaLink, name, bucket, generation, metageneration,
        storageClass;
    engine::OptionalText size;  // in bytes
    engine::OptionalText md5Hash, crc32c, etag, timeCreated, updated, timeStorageClassUpdated;

    ZELMORA_RECORD(AssetFileInfoData, kind, id, selfLink, mediaLink, name, bucket, generation, metageneration,
                   storageClass, size, md5Hash, crc32c, etag, timeCreated, updated, timeStorageClassUpdated)
};

}  // namespace app
