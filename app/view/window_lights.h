// The light of the sky that windows bring into rooms. It only matters to whoever is inside.
#pragma once

#include <vector>

#include "engine/object/component.h"

namespace engine {
class Light;
}

namespace app {

class WindowLights final : public engine::Component {
public:
    // Through all windows and glass doors that have the sky on one side and a room on the other.
    void SetShining(bool shining);

private:
    void Shine();

    bool isShining = false;
    std::vector<engine::Ref<engine::Light>> lights;
};

}  // namespace app
