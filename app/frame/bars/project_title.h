// The open project's name in the top bar, and whether it is saved.
#pragma once

#include <string>

#include "engine/ui/build.h"

namespace app {

class ProjectTitle final : public engine::Component {
public:
    static void Make(engine::SceneObject& bar);

    void OnFrame() override;

private:
    void Build();
    void Show();

    std::string shownName;
    bool isSaved = false;
    engine::Ref<engine::Label> name, state;
    engine::Ref<engine::Icon> icon;
};

}  // namespace app
