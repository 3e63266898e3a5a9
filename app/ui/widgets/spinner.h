// Turns its element: something is being fetched.
#pragma once

#include "engine/time/clock.h"
#include "engine/ui/build.h"

namespace app {

class Spinner : public engine::Component {
public:
    void OnFrame() override {
        constexpr float DEGREES_A_SECOND = 300;
        auto& rect = *Get<engine::RectTransform>();
        rect.SetRotation(rect.Rotation() - DEGREES_A_SECOND * engine::Frame::RealDelta());
    }
};

inline engine::build::Piece AddSpinner(engine::SceneObject& parent) {
    engine::build::Piece spinner = engine::build::Symbol(parent, "circle-notch", 28);
    spinner.Add<Spinner>();
    return spinner;
}

}  // namespace app
