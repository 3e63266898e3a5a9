// What the order costs, beside the steps that lead to it.
#pragma once

#include <vector>

#include "engine/ui/build.h"

namespace app {

struct BuyCart_UIElement;

class PurchaseSummaryView final : public engine::Component {
public:
    static PurchaseSummaryView& Make(engine::SceneObject& place);
    void UpdatePurchaseSummary(const std::vector<BuyCart_UIElement>& lines);

private:
    engine::Ref<engine::Label> subTotal, promotions, totalNoIVA, iva, total;
};

}  // namespace app
