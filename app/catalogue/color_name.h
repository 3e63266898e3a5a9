// What a colour of a paint is called, in the user's language.
#pragma once

#include "app/catalogue/records/material_json.h"
#include "app/core/texts/localization_helper.h"

namespace app {

// Records have one name for all. Its number is better than none.
inline std::string NameOf(const ColorsJson& color) {
    const std::string ownName = color.name.empty() ? color.color : color.name;
    return Localized("CLR_" + color.color.substr(color.color.find('#') + 1), ownName);
}

}  // namespace app
