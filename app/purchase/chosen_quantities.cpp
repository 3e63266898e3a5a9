/*
 * Remembers how many pieces a user wants of a product where the home holds another number, for
 * each account, until the project closes.
 */
#include "app/purchase/chosen_quantities.h"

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

void ChosenQuantities::Keep(const BuyCart_UIElement& line, int inHome) {
    choices[KeyOf(line)] = {inHome, line.quantity};
}

int ChosenQuantities::Of(const BuyCart_UIElement& line) const {
    const auto found = choices.find(KeyOf(line));
    // Kept as 3 wanted with 2 in the home, a line of 2 gives 3. Once the home has 4, the choice is
    // outdated and 4 counts.
    const bool isValid = found != choices.end() && found->second.inHome == line.quantity;
    return isValid ? found->second.wanted : line.quantity;
}

}  // namespace app
