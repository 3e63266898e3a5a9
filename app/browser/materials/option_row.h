// Options side by side, one of which is chosen.
#pragma once

#include "engine/ui/build.h"

namespace app {

class OptionRow final : public engine::Component {
public:
    static OptionRow& Make(engine::SceneObject& section, const std::vector<std::string>& names);

    engine::Event<int> onChoose;  // by people

    void Show(int index);  // -1: none of them

private:
    std::vector<engine::Ref<engine::Toggle>> options;
    int shown = -1;
};

}  // namespace app
