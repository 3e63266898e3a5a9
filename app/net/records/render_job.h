// Renders on the server: what is ordered, and what the render service tells about it.
#pragma once

#include "engine/graphics/texture.h"
#include "engine/io/ordered_map.h"
#include "engine/io/record.h"

namespace app {

// --- The order ---

struct RenderArgumentsBase {
    std::vector<engine::OptionalText> commandArguments;
    engine::OptionalText scene, platform, outputImage, command;
    int32_t sl = 0;  // sampling level

    ZELMORA_RECORD(RenderArgumentsBase, commandArguments, scene, platform, outputImage, command, sl)
};

struct RenderJobData {
    engine::OptionalText name;
    std::vector<RenderArgumentsBase> renders;

    ZELMORA_RECORD(RenderJobData, name, renders)
};

// --- The answer ---

struct RenderTime {
    int64_t _seconds = 0, _nanoseconds = 0;  // since 1970; 0: not yet

    bool operator==(const RenderTime&) const = default;

    ZELMORA_RECORD(RenderTime, _seconds, _nanoseconds)
};

struct RenderArguments : RenderArgumentsBase {
    std::optional<std::vector<engine::OptionalText>> error;
    engine::OptionalText outputVli;
    bool previewReady = false;
    engine::OptionalText progress, secondsLeft;  // numbers with a decimal point; progress goes to 1
    bool stopRender = false;
    engine::OptionalText timeLimit;
    RenderTime startTime, endTime;
    std::vector<engine::OptionalText> notes;  // each about a product that the picture lacks

    ZELMORA_DERIVED_RECORD(RenderArguments, RenderArgumentsBase, error, outputVli, previewReady, progress,
                           secondsLeft, stopRender, timeLimit, startTime, endTime, notes)
};

struct RenderJobOutputData {
    engine::OptionalText name;
    engine::OrderedMap<RenderArguments> renders;  // by render id
    int32_t userId = 0;
    engine::OptionalText accountID, _id;
    RenderTime createtime, updateTime;
    engine::OptionalText fileUrl;  // where the description of the scene goes

    ZELMORA_RECORD(RenderJobOutputData, name, renders, userId, accountID, _id, createtime, updateTime,
                   fileUrl)
};

// Why there is no job.
struct RenderErrorData {
    std::string _errorMessage;
};

// A file that a render has made.
struct RenderFileData {
    engine::OptionalText fileUrl;
    bool IsRawImage = false;  // no picture that could be shown as it is

    // Once it has been downloaded: one of the two.
    engine::Shared<engine::Texture> RenderTexture;
    engine::Bytes RenderImageRawData;

    ZELMORA_RECORD(RenderFileData, fileUrl)
};

}  // namespace app
