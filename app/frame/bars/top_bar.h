// The bar over the home: whose editor this is, and the buttons for the project as a whole.
#pragma once

#include "app/core/settings/panel_container.h"
#include "app/core/settings/panel_type.h"
#include "app/ui/events/top_button_action.h"
#include "engine/ui/build.h"

namespace app {

class TopBarComponent final : public engine::Component {
public:
    static TopBarComponent& Make(engine::SceneObject& bars);

    void OnCreated() override;
    void OnPanelShown(PanelContainer container, PanelType type);

private:
    using Piece = engine::build::Piece;
    void AddLogos(Piece bar);
    engine::Button& AddButton(TopButtonAction action, const char* icon, const std::string& name);

    void OnTopPanelButton(TopButtonAction action);
    void OpenOrClose(PanelType type);
    void ShowHistory();
    void AddCart();
    void ShowCartNumber(int number);

    engine::Ref<engine::SceneObject> buttons;
    engine::Ref<engine::Button> undo, redo, cart, menu;
    engine::Ref<engine::Label> cartCount;
    PanelType currentType = PanelType::NONE;  // of the top container
};

}  // namespace app
