// Names and descriptions of catalogue records in other languages than Spanish.
#pragma once

#include "app/core/settings/configuration_installer.h"
#include "engine/io/record.h"

namespace app {

struct LocalizationName {
    engine::OptionalText en, it;

    ZELMORA_DESCRIBE(LocalizationName, "AssetsJson.LocalizationName") { ZELMORA_FIELDS(en, it) }
};

struct Localization {
    engine::OptionalText it, en;

    ZELMORA_DESCRIBE(Localization, "AssetsJson.Localization") { ZELMORA_FIELDS(it, en) }
};

// The one for the user's language, which may be absent or empty; always absent where records have Spanish
// only. Who reads the interface in English for want of Italian gets the Italian text where there is one.
template <class Names>
engine::OptionalText InUserLanguage(const Names& names) {
    const auto& configuration = ConfigurationInstaller::Instance();
    const SystemLanguage language = configuration.GetLanguage();
    const bool hasItalian = configuration.WantsItalian() && !names.it.empty();
    if (hasItalian || language == SystemLanguage::Italian) return names.it;
    return language == SystemLanguage::English ? names.en : engine::OptionalText();
}
// The same, or the Spanish text where that is absent.
template <class Names>
engine::OptionalText InUserLanguage(const Names& names, const engine::OptionalText& spanish) {
    const engine::OptionalText translated = InUserLanguage(names);
    return translated.IsAbsent() ? spanish : translated;
}

}  // namespace app
