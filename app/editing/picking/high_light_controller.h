// The colour of what is selected: a line around it; in the plan also the fill of corners and walls.
#pragma once

#include <optional>
#include <vector>

#include "engine/graphics/outline.h"
#include "engine/object/singleton.h"

namespace app {

class HightLightController final : public engine::Singleton<HightLightController> {
public:
    static constexpr float DEFAULT_OUTLINE_WIDTH = 4;

    // Any part of a placed object means all of it.
    void SetHightLight(engine::SceneObject& object, engine::Color color);
    void ActiveHightLight(engine::SceneObject& object,
                          std::optional<engine::Color> color = {});  // or the style's
    void DeactiveHightLight(engine::SceneObject& object);
    void ResetAllAssetsHightlight();

private:
    std::vector<engine::Ref<engine::Outline>> shown;
};

}  // namespace app
