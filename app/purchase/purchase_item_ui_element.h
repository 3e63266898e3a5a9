// A product in the purchase list, with how many of it are wanted.
#pragma once

#include "engine/ui/build.h"

namespace app {

struct BuyCart_UIElement;
class ComponentProductStockStatus;

class PurchaseItem_UIElement final : public engine::Component {
public:
    engine::Event<int> onQuantity;  // that was chosen
    engine::Event<> onDelete;

    static PurchaseItem_UIElement& Make(engine::SceneObject& list, const BuyCart_UIElement& line);
    void Show(const BuyCart_UIElement& line);  // what depends on the quantity

private:
    using Piece = engine::build::Piece;

    void AddTexts(Piece column, const BuyCart_UIElement& line);
    void AddControls(Piece row, const BuyCart_UIElement& line);
    void AddPrices(Piece column);

    engine::Ref<engine::Label> _price, _currentPrice, _saveData;
    engine::Ref<ComponentProductStockStatus> _stockStatus;
};

}  // namespace app
