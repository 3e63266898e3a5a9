/*
 * Reads the built-in settings from embedded documents and adds the default style and system data,
 * which the record's field list leaves out.
 */
#include "app/core/settings/configuration_settings.h"

#include "app/core/settings/built_in.h"
#include "embedded/BUILT_IN_SETTINGS.h"
#include "embedded/CATEGORIES.h"
#include "engine/io/record_description.h"

namespace app {

CustomZelmoraSettings::CustomZelmoraSettings()
    : value(ReadBuiltIn<ConfigurationSettings>(embedded::BUILT_IN_SETTINGS)) {
    value.defaultApplicationStyle = ApplicationStyle::BuiltIn();
    value.defaultSystemData = std::make_shared<SystemData>();
    // Both defaults share one style object, so a change through either shows in both.
    value.defaultSystemData->style = value.defaultApplicationStyle;
    value.defaultSystemData->categoryData =
        std::make_shared<CategoryData>(ReadBuiltIn<CategoryData>(embedded::CATEGORIES));
}

}  // namespace app
