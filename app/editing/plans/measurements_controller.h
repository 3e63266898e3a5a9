// Lays the rulers on the plan, and takes them away.
#pragma once

#include "engine/object/scene.h"

namespace app {

// On a canvas below bars and panels.
class MeasurementsController final : public engine::Component {
public:
    void OnCreated() override;

private:
    template <class Ruler>
    void Show(engine::Ref<engine::SceneObject>& ruler, bool isShown);

    engine::Ref<engine::SceneObject> rulerInstance, rulerPlaneInstance;
};

}  // namespace app
