// From a product to the place in the catalogue where it is offered.
#pragma once

#include "app/catalogue/catalogue_fwd.h"

namespace app {

// Opens the catalogue at the list that has it, and marks it there; false when there is none.
bool ShowInCatalogue(const ObjectJson& product);
bool ShowInCatalogue(const ObjectVexa& box);

}  // namespace app
