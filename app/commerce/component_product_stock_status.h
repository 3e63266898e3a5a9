// Says in a word whether a product can be had.
#pragma once

#include "app/catalogue/product_stock_status.h"
#include "engine/object/component.h"

namespace app {

class ComponentProductStockStatus final : public engine::Component {
public:
    enum class StockStatus { Available, LastUnits, TooFew, Unavailable, Discontinued };
    static constexpr int LAST_UNITS = 5;

    void OnCreated() override;                 // hidden until there is something to say
    ComponentProductStockStatus& InOneLine();  // where there is room beside its word for what follows it
    void SetProductStockStatus(StockStatus status, int left = 0);
    static float HeightOf(ProductStockStatus::Status status);  // in one line
    // Hides it when the retailer doesn't say. `left` is the number of units, 0 when nobody tells.
    void Show(const ProductStockStatus& status, int left, int wanted = 1);

private:
    bool isOneLine = false;
};

}  // namespace app
