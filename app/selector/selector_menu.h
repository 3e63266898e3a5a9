// The project selector's menu: a column at the left, or a bar of tabs at the lower edge.
#pragma once

#include <functional>
#include <string>

#include "app/selector/selector_layout.h"
#include "engine/ui/build.h"

namespace app {

class SelectorMenu : public engine::Component {
public:
    static SelectorMenu& Make(engine::SceneObject& page, const SelectorLayout& layout);

    struct Entry {
        std::string icon, text, shortText;  // a tab has room for a word only
    };
    engine::Button& Add(const Entry& entry, std::function<void()> onClick);
    void Highlight(engine::Button* entry);
    engine::Button* Chosen() const { return chosen.Get(); }

private:
    engine::Ref<engine::SceneObject> list;  // where the entries stand
    bool isTabBar = false;
    std::vector<engine::Ref<engine::Button>> entries;
    engine::Ref<engine::Button> chosen;
};

// Who is signed in, and the way out: below the menu, or on a phone below a panel.
void AddAccount(engine::SceneObject& place, const SelectorLayout& layout, std::function<void()> onSignOut);

}  // namespace app
