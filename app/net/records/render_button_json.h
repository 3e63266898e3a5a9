// What stays of an ordered render: who ordered it, of which project, and where its picture is.
#pragma once

#include <ctime>

#include "engine/io/record.h"
#include "engine/io/result.h"

namespace app {

enum class RenderImageType { imageView = 0, image360 = 1 };

struct RenderState;

struct RenderButtonJson {
    engine::OptionalText _id;    // empty until it is stored
    engine::OptionalText name;   // of its files, without their endings
    engine::OptionalText title;  // what people call it, where files can't be called so
    engine::OptionalText jobId, renderId, fileId, projectId;
    engine::OptionalText userPerformedId, userCrmAccountId;
    RenderImageType renderImageType = RenderImageType::imageView;
    std::optional<std::vector<engine::OptionalText>> errors;  // only when the render has failed
    bool hasEnded = false;
    std::time_t endTime = 0;  // until it has ended, when it was stored
    engine::OptionalText renderThumbnailId;
    engine::OptionalText notes;        // on products that the picture lacks, a line each
    bool lacksLightOrObjects = false;  // the home did when this was ordered, which may explain a failure

    const engine::OptionalText& Title() const { return title.empty() ? name : title; }

    // Takes over how the render has ended. False when there is nothing new.
    bool Complete(const RenderState& state);

    // The same render, whatever else is known of it.
    bool operator==(const RenderButtonJson& other) const {
        return jobId == other.jobId && renderId == other.renderId;
    }

    ZELMORA_RECORD(RenderButtonJson, _id, name, jobId, renderId, fileId, projectId, userPerformedId,
                   userCrmAccountId, renderImageType, errors, renderThumbnailId, notes, lacksLightOrObjects,
                   title, endTimeString, date, error, renderImageTypeName)

private:
    friend struct RenderButtonsFromJson;
    void GenerateNotSerializableData();

    // As it is stored: three members above as texts, and when that was.
    engine::OptionalText endTimeString, error, renderImageTypeName, date;
};

// All records of a user.
struct RenderButtonsFromJson {
    std::vector<RenderButtonJson> renderButtons;

    // A damaged list has an error, and what could be read of it.
    static engine::Result<RenderButtonsFromJson> FromJson(std::string_view text);

    ZELMORA_RECORD(RenderButtonsFromJson, renderButtons)
};

}  // namespace app
