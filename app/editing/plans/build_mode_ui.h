// Stands around the plan in place of the bars, while walls are drawn or an imported floor plan gets its
// scale.
#pragma once

#include "engine/ui/build.h"

namespace app {

class BuildModeUI final : public engine::Component {
public:
    void OnCreated() override;

private:
    void OnSetBuildMode(bool isOn, bool isImportPlane);
    void Build(bool isImportPlane);
    void AddPlaneTutorial();

    engine::Ref<engine::SceneObject> container;
};

}  // namespace app
