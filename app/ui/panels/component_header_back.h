// The header of a panel that has levels: each has its own title, and a way back to the one before it.
#pragma once

#include <vector>

#include "app/ui/panels/component_header.h"

namespace app {

class ComponentHeaderBack final : public ComponentHeader {
public:
    void Build(const std::string& title);

private:
    void AddLevel(const std::function<void()>& backButtonAction, const std::string& title);
    void ReturnPreviousLevel();

    struct Level {
        std::function<void()> backButtonAction;  // leads there; may be none
        std::string title;
    };
    std::vector<Level> backButtonActions;  // the levels above, the latest last
};

}  // namespace app
