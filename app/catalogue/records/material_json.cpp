/*
 * Gives a material its translated name, even an empty one, or else the Spanish, and requests its
 * thumbnail.
 */
#include "app/catalogue/records/material_json.h"

namespace app {

std::string MaterialJson::GetMaterialNameLanguage() const {
    return InUserLanguage(nameLanguage, name);
}

void MaterialJson::GetThumbnailFilterButtonTest(ThumbnailReady onThumbnailReady) const {
    GetMaterialThumbnail(_id, thumbnail, std::move(onThumbnailReady));
}

}  // namespace app
