// Says in a word whether a product can be had.
#pragma once

#include "engine/object/component.h"

namespace app {

struct ProductStockStatus;

class ComponentProductStockStatus final : public engine::Component {
public:
    enum class StockStatus { Available, LastUnits, Unavailable, Discontinued };
    static constexpr int LAST_UNITS = 5;

    void OnCreated() override;  // hidden until there is something to say
    void SetProductStockStatus(StockStatus status);
    // Hides it when the retailer doesn't say. `left` is the number of units.
    void Show(const ProductStockStatus& status, int left);
};

}  // namespace app
