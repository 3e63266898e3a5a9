// A line of the cart as it is seen in its list.
#pragma once

#include "app/commerce/buy_cart_ui_element.h"
#include "engine/ui/build.h"

namespace app {

class ComponentProductStockStatus;
class RemotePicture;

class BuyCartRow final : public engine::Component {
public:
    // Lists copy it for each row in sight.
    static engine::SceneObject& MakeTemplate(engine::SceneObject& parent);
    static float HeightOf(const BuyCart_UIElement& line, float width);

    void OnCreated() override;
    void Show(const BuyCart_UIElement& line);

private:
    void ShowBrandIcon(const std::string& brand);
    void ShowPrice(const BuyCart_UIElement& line);

    std::string productId;
    engine::Ref<engine::Toggle> includeInBudget;
    engine::Ref<RemotePicture> m_thumbnail;
    engine::Ref<engine::Image> m_brandIcon;  // only where there are many brands
    engine::Ref<engine::Label> m_tittle, details, saving, m_currentPrice, m_price;
    engine::Ref<ComponentProductStockStatus> _stockStatus;
    ProductStockStatus::Status shownStatus = ProductStockStatus::Status::NONE;
    int shownStock = -1, shownQuantity = 0;
};

}  // namespace app
