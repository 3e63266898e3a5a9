/*
 * Turns a product or a box into the matching EditionManager mode, for objects or for things on
 * walls, judged by the kind written in its record.
 */
#include "app/browser/place_product.h"

#include "app/catalogue/records/object_vexa.h"
#include "app/editing/edition_manager.h"

namespace app {

// Its first word says where it belongs.
void PlaceProduct(const std::shared_ptr<ObjectJson>& product) {
    // Only the first subtype counts. Without one, or with a word in neither group below, the
    // current mode stays as it is.
    if (product->filters.subType.empty()) return;
    const std::string& kind = product->filters.subType.front();
    auto& edition = *EditionManager::Instance();
    if (kind == "objeto" || kind == "techo" || kind == "decoracion") {
        edition.SetPlaceObjectMode(product);
    } else if (kind == "pared" || kind == "puerta" || kind == "ventana") {
        edition.SetPlaceWallAssetMode(product);
    }
}

void PlaceBox(const std::shared_ptr<ObjectVexa>& box) {
    auto& edition = *EditionManager::Instance();
    box->type == "cubo pared" ? edition.SetPlaceWallAssetMode(box) : edition.SetPlaceObjectMode(box);
}

}  // namespace app
