// How many of each product people want to buy, where that isn't what stands in their home. The cart says the
// same as the purchase, also to whoever leaves that to look at the home again.
#pragma once

#include <map>
#include <string>

#include "app/core/service.h"

namespace app {

struct BuyCart_UIElement;

class ChosenQuantities : public Service<ChosenQuantities> {
public:
    ChosenQuantities();  // for one project

    void Keep(const BuyCart_UIElement& inHome, int wanted);
    // Nothing else than in the home once that has changed.
    int Of(const BuyCart_UIElement& inHome) const;

private:
    struct Choice {
        int inHome = 0, wanted = 0;
    };
    using Key = std::pair<int32_t, std::string>;  // the user and the product
    static Key KeyOf(const BuyCart_UIElement& line);

    std::map<Key, Choice> choices;
};

}  // namespace app
