/*
 * A button that sorts a ButtonThumbnail grid and shows the direction with an arrow. A click turns
 * the flag round, sorts the grid by it and then tells the button of the other order type, through
 * an event, to drop its arrow. Another event puts the buttons back to their starting look without
 * touching the grid.
 */
#include "app/selector/order_scene_project_button.h"

#include "app/core/texts/localization_helper.h"
#include "app/projects/project_events.h"
#include "app/selector/button_thumbnail.h"
#include "engine/voice.h"

namespace app {

using namespace engine::build;

void OrderSceneProjectButton::Add(engine::SceneObject& row, OrderType type, ButtonThumbnail& grid) {
    const std::string text =
        type == OrderType::date ? Localized("SEL_25", "Fecha") : Localized("SEL_26", "Nombre");
    Piece button = EmptyButton(row, engine::Theme::Current().Quiet()).Height(44).InRow();
    button.Padding({SIDE, 0}).Gap(6).Align(engine::Align::Center);

    auto& order = button.Add<OrderSceneProjectButton>();
    order.label = Text(button, text, engine::type::Strong);
    order.icon = Symbol(button, "", 18);
    order.orderType = type;
    order.grid = grid;
    order.SetDefaultStatus();
    button.Get<engine::Button>().onClick.Add(&order, &OrderSceneProjectButton::OnOrderButtonClick);
    UIEvents::OnRestartPopupProjectFilterPanel.Add(&order, &OrderSceneProjectButton::SetDefaultStatus);
    UIEvents::OnDisableOrderByIcon.Add(&order, &OrderSceneProjectButton::DisableOrderByIcon);
}

// The first click then sorts from A to Z, or the newest first.
void OrderSceneProjectButton::SetDefaultStatus() {
    // The flag starts as the opposite of the first order wanted, because a click flips it before
    // sorting: date goes from true to false, the newest first, and name from false to true, A to
    // Z.
    isAscending = orderType == OrderType::date;
    ShowOrder(false);
}

static void Say(const std::string& order) {
    engine::Voice::say(order);
}

void OrderSceneProjectButton::OnOrderButtonClick() {
    isAscending = !isAscending;
    ShowOrder(true);
    if (orderType == OrderType::name) {
        grid->FilterByName(isAscending);
        // The type passed is the other one: a button reacts when the type is its own, so this one
        // keeps its arrow.
        UIEvents::Trigger_DisableOrderByIcon(OrderType::date);
        Say(isAscending ? Localized("SEL_57", "De la A a la Z") : Localized("SEL_58", "De la Z a la A"));
    } else {
        grid->FilterByDate(isAscending);
        UIEvents::Trigger_DisableOrderByIcon(OrderType::name);
        Say(isAscending ? Localized("SEL_56", "Primero lo más antiguo")
                        : Localized("SEL_55", "Primero lo más nuevo"));
    }
}

void OrderSceneProjectButton::DisableOrderByIcon(OrderType type) {
    // The flag stays as it is, so the next click on this button reverses the order it last gave.
    if (type == orderType) ShowOrder(false);
}

void OrderSceneProjectButton::ShowOrder(bool isSorted) {
    const engine::Theme& theme = engine::Theme::Current();
    const engine::Color color = isSorted ? theme.ink : theme.secondary;
    // The direction shows only while this button's order is in force; otherwise the double arrow
    // takes its place.
    const char* arrow = isAscending ? "arrow-up" : "arrow-down";
    icon->SetName(isSorted ? arrow : "arrows-down-up").SetColor(color);
    label->SetColor(color);
}

}  // namespace app
