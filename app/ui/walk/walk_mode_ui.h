// Stands around the home in place of the bars, while somebody walks through it.
#pragma once

#include "app/view/cameras/fov_type.h"
#include "engine/ui/build.h"

namespace app {

class WalkModeUI final : public engine::Component {
public:
    void OnCreated() override;

private:
    void SetWalkMode(bool isVisible);
    void Build();
    void AddTop();
    void AddEyes();  // their lens and height
    void ShowHeight(float height);

    engine::Ref<engine::SceneObject> container;
    engine::Ref<engine::Label> height;
    FovType lens = FovType::FOV_1x;  // for the next walk too
};

}  // namespace app
