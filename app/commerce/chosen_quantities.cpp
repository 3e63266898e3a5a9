#include "app/commerce/chosen_quantities.h"

#include "app/catalogue/records/object_json.h"
#include "app/commerce/buy_cart_ui_element.h"
#include "app/core/session.h"
#include "app/projects/project_events.h"

namespace app {

ChosenQuantities::ChosenQuantities() {
    UIEvents::OnProjectClosed.Add(this, [this] { choices.clear(); });
}

ChosenQuantities::Key ChosenQuantities::KeyOf(const BuyCart_UIElement& line) {
    return {Session::m_userId, line.product->_id};
}

void ChosenQuantities::Keep(const BuyCart_UIElement& inHome, int wanted) {
    choices[KeyOf(inHome)] = {inHome.quantity, wanted};
}

int ChosenQuantities::Of(const BuyCart_UIElement& inHome) const {
    const auto found = choices.find(KeyOf(inHome));
    const bool isValid = found != choices.end() && found->second.inHome == inHome.quantity;
    return isValid ? found->second.wanted : inHome.quantity;
}

}  // namespace app
