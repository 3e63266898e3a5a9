// The buttons beside what is selected: remove it, divide it, hide it.
#pragma once

#include "app/editing/actions/entity_popup_buttons.h"
#include "engine/math/shapes.h"
#include "engine/object/singleton.h"

namespace app {

// They follow the entity over the screen, as far as the bars leave room. On a phone they stand above the
// camera bar, and make way for panels, which leave only a little of the home in sight.
class EntityPopupSceneButtonsController final : public engine::Singleton<EntityPopupSceneButtonsController> {
public:
    void ShowEntityPopup(Entity& newEntity);  // those that make sense for it now
    void ListenFor(Entity& newEntity);        // they stay hidden, but the Delete key works
    void ShowEntityPopup();                   // again, for the same entity
    void CloseEntityPopup();
    engine::Rect OnScreen() const;  // empty while there are none

    void OnCreated() override;
    void OnFrame() override;
    void OnAfterFrame() override;

private:
    void Update();
    void AddButton(const EntityPopupButton& button);
    void Press(const EntityPopupButton& button);
    void Arrange();
    void SetPosition();
    engine::Vector2 ClearOfWalls(engine::Vector2 middle, engine::Vector2 half) const;

    engine::Ref<Entity> entity;
    bool isOpen = false, isHidden = false, hasPanel = false;
    std::vector<const EntityPopupButton*> buttons;     // those that make sense
    engine::Ref<engine::SceneObject> layer, _content;  // the latter is there while it is shown
};

}  // namespace app
