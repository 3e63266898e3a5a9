/*
 * Keeps a card of action buttons on screen for one entity. Each frame OnFrame has Update work out
 * which buttons apply and rebuild the card only if that list changed, then looks for the removal
 * key; OnAfterFrame arranges the card, shows or hides it and places it. The public calls set
 * entity, isOpen and isHidden, from which Update derives buttons and _content. A click and the key
 * both end in Press, which closes the card and clears the selection before it acts.
 */
#include "app/editing/actions/entity_popup_scene_buttons_controller.h"

#include <algorithm>

#include "app/core/keys.h"
#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "app/editing/actions/popup_menu_buttons_entity_component.h"
#include "app/editing/edition_manager.h"
#include "app/editing/picking/picker_mode.h"
#include "app/home/plan/plan_sign.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/ui/covered.h"
#include "app/ui/events/editing_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/free_view.h"
#include "app/ui/hint_popup_controller.h"
#include "app/ui/layers.h"
#include "app/ui/pointer/scene_pointer.h"
#include "engine/input/input.h"
#include "engine/ui/build.h"

namespace app {

using namespace engine::build;
using engine::Theme;
using engine::Vector2;

static constexpr float MARGIN = 8;  // to the bars, in interface units
static constexpr float PADDING = 5;

void EntityPopupSceneButtonsController::OnCreated() {
    SceneEvents::OnSelectionCleared.Add(this, &EntityPopupSceneButtonsController::CloseEntityPopup);
    layer = engine::Canvas::Make("Actions", Layers::PANELS - 1);
    UIEvents::OnPanelShown.Add(this, [this](PanelContainer container, PanelType type) {
        if (container == PanelContainer::SIDE) hasPanel = type != PanelType::NONE;
    });
    UIEvents::OnResetUI.Add(this, [this] {  // people may have chosen another language
        if (!isOpen) return;
        // Closing empties the list of buttons, so the next call sees a change and builds the card
        // anew with fresh texts. Showing alone would find the same list and return early.
        CloseEntityPopup();
        ShowEntityPopup();
    });
}

void EntityPopupSceneButtonsController::ShowEntityPopup(Entity& newEntity) {
    entity = newEntity;
    isHidden = false;
    ShowEntityPopup();
}

void EntityPopupSceneButtonsController::ListenFor(Entity& newEntity) {
    entity = newEntity;
    isHidden = true;
    ShowEntityPopup();
}

void EntityPopupSceneButtonsController::ShowEntityPopup() {
    isOpen = true;
    Update();
}

void EntityPopupSceneButtonsController::CloseEntityPopup() {
    isOpen = false;
    Update();
}

// What makes sense changes with each edit, and when materials arrive.
void EntityPopupSceneButtonsController::Update() {
    std::vector<const EntityPopupButton*> wanted;
    // When the entity is gone or inactive, the list stays empty, which takes the card away without
    // a call to CloseEntityPopup.
    const bool isThere = isOpen && entity && entity->Owner().IsActive();
    if (const auto* anchor =
            isThere ? entity->GetEntityComponent<PopupMenuButtonsEntityComponent>() : nullptr) {
        for (const EntityPopupButton& button : anchor->GetEntityPopupSceneButtons()) {
            if (button.CheckVisibility(*entity)) wanted.push_back(&button);
        }
    }
    // Compares addresses, in order, so an unchanged selection costs no rebuild each frame. The
    // card may thus outlive a change of entity with the same buttons, which works because Press
    // reads the entity only when it is called.
    if (wanted == buttons) return;
    buttons = std::move(wanted);
    if (_content) {
        _content->SetActive(false);
        engine::Scene::Destroy(_content.Get());
        _content = nullptr;
    }
    // The list is already stored here, so OnFrame still finds the removing button for the key
    // although there is no card.
    if (isHidden) return;
    for (const EntityPopupButton* button : buttons) AddButton(*button);
    if (_content) Arrange();
    // Measured after Arrange, since the layout decides the width. With 360 units free, a card
    // wider than 344 loses its icons and keeps its texts; they return only when the card is
    // rebuilt.
    const float room = FreeView::OnScreen().width - 2 * MARGIN;
    if (!_content || _content->Get<engine::RectTransform>()->Size().x <= room) return;
    for (engine::Icon* icon : _content->GetAllBelow<engine::Icon>()) icon->Owner().SetActive(false);
}

void EntityPopupSceneButtonsController::AddButton(const EntityPopupButton& button) {
    const Theme& theme = Theme::Current();
    if (!_content) {
        // The first button makes the card, so an empty list leaves none. It carries both layouts,
        // of which Arrange enables one.
        Piece card = Element(*layer, "Card").Box(theme.white, Theme::Floating());
        card.Add<engine::RowLayout>().SetPadding(PADDING);
        card.Add<engine::ColumnLayout>().SetPadding(PADDING);
        card.Rect().SetAnchors({}, {});
        card.Add<engine::ElementGroup>().SetName(Localized("BAR_34", "Selección"));
        _content = card;
    }
    engine::ControlLook look = theme.Quiet();
    if (button.removes) look.content = engine::StateColors::All(theme.error);
    Piece piece = TextButton(*_content, Localized(button.key, button.text), look, button.icon);
    piece.Padding({12, 14, 0, 0});
    piece.Get<engine::Button>().onClick.Add(this, [this, &button] { Press(button); });
}

// What is selected may go or change: it is deselected first.
void EntityPopupSceneButtonsController::Press(const EntityPopupButton& button) {
    // A copy, so that the action still goes to this entity if deselecting makes the controller
    // show another. Visibility is asked again below because deselecting may have changed the
    // answer.
    const engine::Ref<Entity> pressedFor = entity;
    CloseEntityPopup();
    EditionManager::Instance()->m_pickerMode->DeselectAllAndCloseMenus();
    if (pressedFor && button.CheckVisibility(*pressedFor)) button.ButtonAction(*pressedFor);
}

void EntityPopupSceneButtonsController::OnFrame() {
    Update();
    const auto removal =
        std::find_if(buttons.begin(), buttons.end(), [](auto* button) { return button->removes; });
    // The key is taken last, so it is left alone while nothing can be removed or the editor is
    // covered. Press empties the list, but the reference passed is to the button itself and not to
    // its slot in the list.
    if (removal != buttons.end() && !IsEditorCovered() && keys::REMOVE.Take()) Press(**removal);
}

// On its side a phone has room beside the home, and little below it.
void EntityPopupSceneButtonsController::Arrange() {
    constexpr float BUTTON_HEIGHT = 44;
    // Three buttons need 3 * 44 + 2 * 5 = 142 units, so they form a column only on a low phone
    // with at least 158 free; otherwise they stay in a row.
    const float height = static_cast<float>(buttons.size()) * BUTTON_HEIGHT + 2 * PADDING;
    const bool isColumn = IsLowPhone() && height <= FreeView::OnScreen().height - 2 * MARGIN;
    _content->Get<engine::RowLayout>()->SetEnabled(!isColumn);
    _content->Get<engine::ColumnLayout>()->SetEnabled(isColumn);
}

void EntityPopupSceneButtonsController::OnAfterFrame() {
    if (_content) {
        // Comes before SetPosition, which works from the size that the layout gives the card.
        Arrange();
        const bool makesWay = hasPanel && CurrentPlatform() == BuildPlatform::Mobile;
        _content->SetActive(!makesWay && !ScenePointer::Instance()->IsDragging());  // else below the hand
        SetPosition();
    }
    // Called without a card too: the empty rectangle then tells the signs that nothing is in their
    // way.
    PlanSigns::Instance()->MakeWayFor(OnScreen());
}

engine::Rect EntityPopupSceneButtonsController::OnScreen() const {
    const bool isShown = _content && _content->IsActive();
    return isShown ? _content->Get<engine::RectTransform>()->OnScreen() : engine::Rect{};
}

void EntityPopupSceneButtonsController::SetPosition() {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return;
    auto& card = *_content->Get<engine::RectTransform>();
    const Vector2 half = card.Size() / 2;
    const engine::Rect free = FreeView::OnScreen();
    // Lowest and leftmost middle at which the whole card keeps its margin; a card 200 wide with
    // free space from 0 has its middle at 108 or more.
    const Vector2 low{free.Left() + MARGIN + half.x, free.Bottom() + MARGIN + half.y};
    if (CurrentPlatform() == BuildPlatform::Mobile) {
        const float across = IsUprightPhone() ? free.Center().x : low.x;
        card.SetScreenPosition(ClearOfWalls({across, low.y}, half));
        return;
    }
    const Vector2 high{free.Right() - MARGIN - half.x, free.Top() - MARGIN - half.y};
    const engine::Rect hint = HintPopupController::Instance()->OnScreen();
    const auto intoView = [&](Vector2 middle) {
        // The upper limit is raised to the lower one if the card is larger than the free space, as
        // std::clamp needs ordered limits. The card then keeps its left and bottom margins.
        middle = {std::clamp(middle.x, low.x, std::max(low.x, high.x)),
                  std::clamp(middle.y, low.y, std::max(low.y, high.y))};
        // A hint, which stands in the upper left, would cover it.
        if (hint.width > 0 && middle.x - half.x < hint.Right())
            middle.y = std::min(middle.y, hint.Bottom() - MARGIN - half.y);
        return middle;
    };
    std::vector<Vector2> places;
    for (const auto& [point, away] :
         entity->GetEntityComponent<PopupMenuButtonsEntityComponent>()->GetEntityPopupSceneMenuPlaces()) {
        const engine::Vector3 beside = camera->WorldToScreen(point);
        // The direction counts in halves of the card: with {1, 1}, a half size of {100, 22} and a
        // point at {500, 300}, the middle is {600, 322}, so the lower left corner touches the
        // point.
        places.push_back({beside.x + away.x * half.x, beside.y + away.y * half.y});
    }
    // A place fits if intoView leaves it unchanged. If none does, the first, which is the
    // preferred one, is pushed into view; the list must therefore not be empty.
    const auto best = std::find_if(places.begin(), places.end(),
                                   [&](Vector2 middle) { return intoView(middle) == middle; });
    const Vector2 middle = best == places.end() ? intoView(places.front()) : *best;
    card.SetScreenPosition(ClearOfWalls(middle, half));
}

// Where there is no room for them beside a room, they stand in it: people may want to drag its walls.
Vector2 EntityPopupSceneButtonsController::ClearOfWalls(Vector2 middle, Vector2 half) const {
    const auto* room = dynamic_cast<const Location*>(entity.Get());
    if (!room) return middle;
    float left = engine::INFINITE, lower = engine::INFINITE, upper = -engine::INFINITE;
    for (const engine::Vector3 corner : room->GetLocationBehaviour()->GetVerticesPositionInSequence()) {
        const engine::Vector3 seen = engine::Camera::Main()->WorldToScreen(corner);
        left = std::min(left, seen.x);
        lower = std::min(lower, seen.y);
        upper = std::max(upper, seen.y);
    }
    // A card wholly to the left of the room covers no wall. A room without corners also ends here,
    // as left is still infinite.
    if (middle.x + half.x < left) return middle;
    const float away = half.y + 2 * MARGIN;  // from the middle of a wall
    // Guarantees that a card moved off the upper wall is not then too near the lower one. With
    // half.y = 22, away is 38: in a room from 100 to 400, a middle at 390 moves to 362, while a
    // room lower than 76 leaves it alone.
    if (upper - lower < 2 * away) return middle;
    if (std::fabs(middle.y - upper) < away) middle.y = upper - away;
    if (std::fabs(middle.y - lower) < away) middle.y = lower + away;
    return middle;
}

}  // namespace app
