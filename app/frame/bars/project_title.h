// The open project's name in the top bar, and whether it is saved. Of a new one there is nothing to save yet.
#pragma once

#include <string>

#include "engine/ui/build.h"

namespace app {

class ProjectTitle final : public engine::Component {
public:
    static void Make(engine::SceneObject& bar);

    void OnFrame() override;

private:
    enum class State { New, Saved, Changed };

    void Build();
    void Show();

    std::string shownName;
    State shownState = State::New;
    engine::Ref<engine::Label> name, stateName;
    engine::Ref<engine::Icon> icon;
};

}  // namespace app
