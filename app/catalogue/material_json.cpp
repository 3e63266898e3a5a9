/*
 * Gives both kinds of material their name in the user's language and their thumbnail. One helper
 * serves both, falling back on the stored name when there is no translation.
 */
#include "app/catalogue/hdri_material_json.h"

namespace app {
namespace {

std::string NameOf(const LocalizationName& translations, const engine::Text& name) {
    const engine::Text translated = InUserLanguage(translations);
    return translated.IsAbsent() ? name : translated;
}

}  // namespace

std::string MaterialJson::GetMaterialNameLanguage() const {
    return NameOf(nameLanguage, name);
}

// uid is passed through unchanged to the callback, which runs before this returns when the picture
// is cached.
void MaterialJson::GetThumbnailFilterButtonTest(ThumbnailReady onThumbnailReady,
                                                const std::string& uid) const {
    GetMaterialThumbnail(_id, thumbnail, std::move(onThumbnailReady), uid);
}

std::string HdriMaterialJson::GetHDRINameLanguage() const {
    return NameOf(nameLanguage, name);
}

void HdriMaterialJson::GetThumbnailFilterButtonTest(ThumbnailReady onThumbnailReady,
                                                    const std::string& uid) const {
    GetMaterialThumbnail(_id, thumbnail, std::move(onThumbnailReady), uid);
}

}  // namespace app
