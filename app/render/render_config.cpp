/*
 * Turns the sizes and qualities the service offers from text into numbers, with a default for each
 * kind of picture. One unreadable text throws and ends the whole conversion, so no half-filled
 * config comes out.
 */
#include "app/render/render_config.h"

#include <charconv>
#include <stdexcept>

namespace app {
namespace {

constexpr char RESOLUTION_SPLIT_SEPARATOR = 'x';

int32_t ReadQuality(std::string_view text) {
    int32_t number = 0;
    const auto read = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text has to be one positive number: "150" passes, while "150x", "0" and an empty
    // text throw.
    if (read.ec != std::errc() || read.ptr != text.data() + text.size() || number <= 0)
        throw std::runtime_error("\"" + std::string(text) + "\" is no size or quality");
    return number;
}

RenderResolution ReadResolution(std::string_view text) {
    // "1920x1080" splits at 4. Without an x the second half is empty, which ReadQuality turns
    // down.
    const size_t split = std::min(text.find(RESOLUTION_SPLIT_SEPARATOR), text.size());
    return {ReadQuality(text.substr(0, split)), ReadQuality(text.substr(std::min(split + 1, text.size())))};
}

template <class Value>
RenderChoice<Value> Choice(const engine::OptionalText& byDefault,
                           const std::vector<engine::OptionalText>& values, Value (*read)(std::string_view)) {
    RenderChoice<Value> choice;
    for (const engine::OptionalText& value : values) choice.options.push_back(read(value));
    // Without options the default isn't read, so it may be absent then.
    if (!choice.options.empty()) choice.defaultValue = read(byDefault);
    return choice;
}

}  // namespace

RenderConfig RenderConfig::Of(const RenderConfigJson& document) {
    const RenderOptionJson &sl = document.sl, &sizes = document.resolutions;
    return {.quality = Choice(sl.defaultValue, sl.values, ReadQuality),
            .quality360 = Choice(sl.defaultValue360, sl.values360, ReadQuality),
            .resolution = Choice(sizes.defaultValue, sizes.values, ReadResolution),
            .resolution360 = Choice(sizes.defaultValue360, sizes.values360, ReadResolution)};
}

}  // namespace app
