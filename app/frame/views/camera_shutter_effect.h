// The white flash over the screen when a screenshot is taken.
#pragma once

#include "engine/ui/build.h"

namespace app {

class CameraShutterEffect final : public engine::Component {
public:
    void OnCreated() override;

private:
    void Fade(float from, float to, std::function<void()> next);

    engine::Ref<engine::Image> flash;
};

}  // namespace app
