// How the project selector shares out its window, which may be turned or narrowed at any time.
#pragma once

#include "engine/host.h"
#include "engine/ui/rect_transform.h"

namespace app {

struct SelectorLayout {
    float menuWidth;  // 0: the menu is a bar of tabs at the lower edge
    engine::Insets menuPadding, margin;
    engine::TextStyle title;
    engine::Vector2 cross;  // from the upper right corner
    float gap;              // between the cards of a new project
    float metre;            // the largest one of the rooms to start from

    float searchWidth;  // 0: all that its row has left

    // Beside what scrolls, where the handle doesn't lie on it.
    static constexpr float HANDLE = 8;

    bool HasTabBar() const { return menuWidth == 0; }

    static const SelectorLayout& For(float windowWidth);
};

}  // namespace app
