// Where the buttons stand beside an entity, and which it has.
#pragma once

#include "app/editing/actions/entity_popup_buttons.h"
#include "app/home/entity_component.h"

namespace app {

class PopupMenuButtonsEntityComponent : public EntityComponent {
public:
    using Buttons = std::span<const EntityPopupButton>;
    struct Place {
        engine::Vector3 point;  // in the scene, beside the entity
        engine::Vector2 away;   // from there to the middle of the buttons, in halves of their size; y up
    };

    virtual Buttons GetEntityPopupSceneButtons() const = 0;
    // The best first.
    virtual std::vector<Place> GetEntityPopupSceneMenuPlaces() const = 0;
};

class PopupMenuButtonsCornerEntityComponent final : public PopupMenuButtonsEntityComponent {
public:
    Buttons GetEntityPopupSceneButtons() const override { return EntityPopupButtons::CORNER; }
    std::vector<Place> GetEntityPopupSceneMenuPlaces() const override;
};

class PopupMenuButtonsWallEntityComponent final : public PopupMenuButtonsEntityComponent {
public:
    Buttons GetEntityPopupSceneButtons() const override { return EntityPopupButtons::WALL; }
    std::vector<Place> GetEntityPopupSceneMenuPlaces() const override;
};

class PopupMenuButtonsRoomEntityComponent final : public PopupMenuButtonsEntityComponent {
public:
    Buttons GetEntityPopupSceneButtons() const override { return EntityPopupButtons::ROOM; }
    std::vector<Place> GetEntityPopupSceneMenuPlaces() const override;
};

class PopupMenuButtonsObjectEntityComponent final : public PopupMenuButtonsEntityComponent {
public:
    Buttons GetEntityPopupSceneButtons() const override { return EntityPopupButtons::OBJECT; }
    std::vector<Place> GetEntityPopupSceneMenuPlaces() const override;
};

}  // namespace app
