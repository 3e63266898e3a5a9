// What can be done with a selected entity at the press of a button.
#pragma once

#include <span>

namespace app {

class Entity;

struct EntityPopupButton {
    const char *icon, *key, *text;  // the text stands where no table has the key
    bool (*CheckVisibility)(Entity&);
    void (*ButtonAction)(Entity&);
    bool removes = false;  // so does the Delete key
};

// Of each kind of entity, in their order.
struct EntityPopupButtons {
    static const std::span<const EntityPopupButton> WALL, CORNER, ROOM, OBJECT;
};

}  // namespace app
