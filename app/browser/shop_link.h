// Leads to the product's page in the shop, or copies its address. It isn't there while there is no page.
#pragma once

#include "app/catalogue/catalogue_fwd.h"
#include "engine/ui/build.h"

namespace app {

class ShopLink final : public engine::Component {
public:
    void Build(const ObjectJson& product);

private:
    void Show(const std::string& address);
};

}  // namespace app
