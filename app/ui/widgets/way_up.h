// Lets a phone's "back" press a button that leads one level up.
#pragma once

#include "app/core/keys.h"
#include "app/ui/covered.h"
#include "engine/ui/button.h"

namespace app {

class WayUp final : public engine::Component {
public:
    void OnFrame() override {
        if (!IsEditorCovered() && keys::UP.Take()) Get<engine::Button>()->Click();
    }
};

}  // namespace app
