// What stays of an ordered render: who ordered it, of which project, and where its picture is.
#pragma once

#include <ctime>

#include "engine/io/record.h"

namespace app {

enum class RenderImageType { imageView = 0, image360 = 1 };

struct RenderButtonJson {
    engine::Text _id;  // empty until it is stored
    engine::Text name, jobId, renderId, fileId, projectId;
    engine::Text userPerformedId, userCrmAccountId;
    RenderImageType renderImageType = RenderImageType::imageView;
    std::optional<std::vector<engine::Text>> errors;  // only when the render has failed
    std::time_t endTime = 0;                          // 0: it hasn't ended
    engine::Text renderThumbnailId;

    ZELMORA_RECORD(RenderButtonJson, _id, name, jobId, renderId, fileId, projectId, userPerformedId,
                   userCrmAccountId, renderImageType, errors, renderThumbnailId)
};

}  // namespace app
