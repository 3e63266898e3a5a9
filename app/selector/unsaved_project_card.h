// Offers the home that was open when a page closed too early, or when the sign-in expired.
#pragma once

#include "app/selector/selector_layout.h"
#include "engine/ui/build.h"

namespace app {

class PopupProject;

// At the top of the column, as soon as it is known whether there is one.
void OfferUnsavedProject(engine::SceneObject& column, const SelectorLayout& layout, PopupProject& selector);

}  // namespace app
