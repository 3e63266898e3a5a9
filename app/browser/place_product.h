// Puts a product into the user's hand, to be carried into the room.
#pragma once

#include "app/catalogue/catalogue_fwd.h"

namespace app {

void PlaceProduct(const std::shared_ptr<ObjectJson>& product);
void PlaceBox(const std::shared_ptr<ObjectVexa>& box);

}  // namespace app
