/*
 * Names and describes the boxes of the user's own size. Their translations are keys, so TextOf
 * looks up the one for the user's language and uses the built-in text where there is no key.
 */
#include "app/catalogue/records/object_vexa.h"

#include "app/core/texts/localization_helper.h"

namespace app {
namespace {

std::string TextOf(const engine::OptionalText& key, const engine::OptionalText& builtIn) {
    return key.empty() ? std::string(builtIn) : Localized(key, builtIn);
}

}  // namespace

std::string ObjectVexa::GetNameLanguage() const {
    return TextOf(InUserLanguage(nameLanguage), name);
}

std::string ObjectVexa::GetDescriptionLanguage() const {
    return TextOf(InUserLanguage(info.descriptionLanguage), info.description);
}

}  // namespace app
