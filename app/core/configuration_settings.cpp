#include "app/core/configuration_settings.h"

#include <stdexcept>

#include "embedded/BUILT_IN_SETTINGS.h"
#include "embedded/CATEGORIES.h"
#include "engine/io/record_json.h"

namespace app {
namespace {

// What is built in has been written by us: a mistake there must show at once.
template <class T>
T ReadBuiltIn(std::string_view text) {
    auto read = engine::ReadJson<T>(text);
    if (!read) throw std::logic_error("Built-in content: " + read.error);
    return std::move(read.value);
}

}  // namespace

CustomZelmoraSettings::CustomZelmoraSettings()
    : value(ReadBuiltIn<ConfigurationSettings>(embedded::BUILT_IN_SETTINGS)) {
    value.defaultApplicationStyle = ApplicationStyle::BuiltIn();
    value.defaultSystemData = std::make_shared<SystemData>();
    value.defaultSystemData->style = value.defaultApplicationStyle;
    value.defaultSystemData->categoryData =
        std::make_shared<CategoryData>(ReadBuiltIn<CategoryData>(embedded::CATEGORIES));
}

}  // namespace app
