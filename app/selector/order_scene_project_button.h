// Sorts a grid by name or by date. Clicking it again turns the order round.
#pragma once

#include "app/projects/order_type.h"
#include "engine/ui/build.h"

namespace app {

class ButtonThumbnail;

// On the button's object.
class OrderSceneProjectButton : public engine::Component {
public:
    static constexpr float SIDE = 14;  // beside its word, where it shows that it is pressed

    static void Add(engine::SceneObject& row, OrderType type, ButtonThumbnail& grid);

    void OnOrderButtonClick();
    void SetDefaultStatus();
    void DisableOrderByIcon(OrderType type);  // the projects are sorted otherwise now

private:
    void ShowOrder(bool isSorted);

    OrderType orderType{};
    bool isAscending = false;
    engine::Ref<engine::Label> label;
    engine::Ref<engine::Icon> icon;
    engine::Ref<ButtonThumbnail> grid;
};

}  // namespace app
