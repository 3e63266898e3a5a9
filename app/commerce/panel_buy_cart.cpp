/*
 * Fills the panel with a titled header and then the component that holds the cart.
 */
#include "app/commerce/panel_buy_cart.h"

#include "app/commerce/component_buy_cart.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/panels/component_header.h"

namespace app {

void PanelBuyCart::Populate(const Options&) {
    Add<ComponentHeader>(Localized("CAR_00", "Carrito"));
    Add<ComponentBuyCart>();
}

}  // namespace app
