/*
 * Reads stored renders and derives their usable members from the stored texts, and later takes
 * over from a RenderState how a render has ended.
 */
#include "app/net/records/render_button_json.h"

#include "app/net/records/render_state.h"
#include "engine/io/culture.h"
#include "engine/io/record_json.h"

namespace app {

static constexpr const char *DATE = "yyyy/MM/dd HH:mm:ss", *FORMER_DATE = "dd/MM/yyyy HH:mm";

static std::time_t TimeOf(const std::string& text) {
    auto date = engine::ReadDate(text, DATE);
    if (!date) date = engine::ReadDate(text, FORMER_DATE);
    // A year up to 1970 stands for no date, so "1970/01/01 01:00:00" gives 0. The -1 below lets
    // mktime find out itself whether summer time applied.
    if (!date || date->tm_year + 1900 <= 1970) return 0;
    date->tm_isdst = -1;
    return std::mktime(&*date);
}

engine::Result<RenderButtonsFromJson> RenderButtonsFromJson::FromJson(std::string_view text) {
    auto list = engine::ReadFlatJson<RenderButtonsFromJson>(text);
    for (RenderButtonJson& render : list.value.renderButtons) render.GenerateNotSerializableData();
    return list;
}

bool RenderButtonJson::Complete(const RenderState& state) {
    // Compared before the members are overwritten, or nothing would ever look new. Changed notes
    // alone don't count as news.
    const bool isNew = (state.endTime != 0 && !hasEnded) || errors != state.error;
    if (state.endTime != 0 && !hasEnded) {
        hasEnded = true;
        endTime = state.endTime;
    }
    errors = state.error;
    notes = state.notes;
    return isNew;
}

void RenderButtonJson::GenerateNotSerializableData() {
    endTime = TimeOf(endTimeString);
    hasEnded = endTime != 0;
    // A stored end that yields no time falls back to the date of storing, while an empty one
    // leaves endTime at 0.
    if (!hasEnded && !endTimeString.empty()) endTime = TimeOf(date);
    errors = std::nullopt;
    // Any text here marks the render as failed, even one that can't be read.
    if (!error.empty()) errors = engine::ReadJson<std::vector<engine::OptionalText>>(error).value;
    if (renderImageTypeName == "image360") renderImageType = RenderImageType::image360;
    if (renderImageTypeName == "imageView") renderImageType = RenderImageType::imageView;
}

}  // namespace app
