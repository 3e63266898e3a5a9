/*
 * Gives a sky its translated name, or the Spanish one where that is absent, and requests its
 * thumbnail.
 */
#include "app/catalogue/records/hdri_material_json.h"

namespace app {

std::string HdriMaterialJson::GetHDRINameLanguage() const {
    return InUserLanguage(nameLanguage, name);
}

void HdriMaterialJson::GetThumbnailFilterButtonTest(ThumbnailReady onThumbnailReady) const {
    GetMaterialThumbnail(_id, thumbnail, std::move(onThumbnailReady));
}

}  // namespace app
