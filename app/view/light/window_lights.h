// The light of the sky that windows bring into rooms. It only matters to whoever is inside.
#pragma once

#include <vector>

#include "engine/object/component.h"

namespace engine {
class Light;
}

namespace app {

class WallObject3dEntity;

class WindowLights final : public engine::Component {
public:
    static bool HasGlass(const WallObject3dEntity& object);

    // Through all windows and glass doors that have the sky on one side and a room on the other. Called
    // again, it sees to those that are new.
    void Shine();
    void Fade();

private:
    std::vector<engine::Ref<engine::Light>> lights;
};

}  // namespace app
