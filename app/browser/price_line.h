// What a product costs, what one saves, and whether it can be had.
#pragma once

#include "app/catalogue/catalogue_fwd.h"
#include "app/commerce/stock_control_api.h"
#include "engine/ui/build.h"

namespace app {

class ComponentProductStockStatus;

class PriceLine final : public engine::Component {
public:
    void Build(const ObjectJson& product);
    void Build();  // for what has no price

private:
    void AddParts();
    void GetPricesCompleted(const std::optional<ProductsStockPriceCollection>& products,
                            const ProductStockStatus& status);

    engine::Ref<engine::Label> price, note, saving;
    engine::Ref<engine::RectTransform> rest;  // of the line
    engine::Ref<ComponentProductStockStatus> stockStatus;
};

}  // namespace app
