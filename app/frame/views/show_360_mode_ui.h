// The controls of the presentation all around the home: pause, speed, and the way out.
#pragma once

#include "app/ui/pages/view_overlay.h"

namespace app {

class Show360ModeUI final : public ViewOverlay {
public:
    static constexpr float speedStartValue = 0.4f;  // of each presentation, as a share

    void OnCreated() override;

private:
    engine::Button& Build(engine::build::Piece place) override;
    void PauseOrResume();
    void ShowWhetherItTurns();

    engine::Ref<engine::Button> pause;
};

}  // namespace app
