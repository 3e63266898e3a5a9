// What the cloud service knows of a project. Its content is a file of its own.
#pragma once

#include "engine/io/record.h"

namespace app {

struct SceneLowJSon {
    engine::OptionalText name;
    engine::OptionalText type;                              // a project, a demo or the copy that saves itself
    engine::OptionalText createTimestamp, updateTimestamp;  // from the server: seconds since 1970
    engine::OptionalText thumbnailId;
    engine::OptionalText _id;      // empty until it has been stored
    engine::OptionalText fileUrl;  // where its file goes, after a change
    engine::OptionalText author, accountID;
    int32_t shared = 0;            // or 1
    engine::OptionalText version;  // changes whenever it is saved

    ZELMORA_DESCRIBE(SceneLowJSon, "AssetsJson.SceneLowJSon") {
        ZELMORA_FIELDS(name, type, createTimestamp, updateTimestamp, thumbnailId, _id, fileUrl, author,
                       accountID, shared, version)
    }
};

}  // namespace app
