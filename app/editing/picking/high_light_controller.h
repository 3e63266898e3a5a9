// The coloured line around what is selected.
#pragma once

#include <optional>

#include "engine/math/color.h"
#include "engine/object/singleton.h"

namespace app {

class HightLightController final : public engine::Singleton<HightLightController> {
public:
    void SetHightLight(engine::SceneObject&, engine::Color) {}
    // In the selection's colour, if it never had another one.
    void ActiveHightLight(engine::SceneObject&, std::optional<engine::Color> = {}) {}
    void DeactiveHightLight(engine::SceneObject&) {}
    void ResetPlaneAssetsHightlight() {}  // of rooms, walls and corners
    void ResetAllAssetsHightlight() {}
};

}  // namespace app
