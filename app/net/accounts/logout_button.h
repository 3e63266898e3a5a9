// Signs out from the project selector.
#pragma once

#include "engine/ui/button.h"

namespace app {

// On the button's object.
class LogoutButton : public engine::Component {
public:
    void OnLogout();  // the menu's way, which asks whether to save

    void OnStart() override { Get<engine::Button>()->onClick.Add(this, &LogoutButton::OnLogout); }
};

}  // namespace app
