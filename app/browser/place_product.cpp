#include "app/browser/place_product.h"

#include "app/catalogue/records/object_json.h"
#include "app/editing/edition_manager.h"

namespace app {

// Its first word says where it belongs.
void PlaceProduct(const std::shared_ptr<ObjectJson>& product) {
    if (product->filters.subType.empty()) return;
    const std::string& kind = product->filters.subType.front();
    auto& edition = *EditionManager::Instance();
    if (kind == "objeto" || kind == "techo" || kind == "decoracion") {
        edition.SetPlaceObjectMode(product);
    } else if (kind == "pared" || kind == "puerta" || kind == "ventana") {
        edition.SetPlaceWallAssetMode(product);
    }
}

}  // namespace app
