// The colour of what is selected: a line around it. Corners and walls are filled with it in the plan.
#pragma once

#include <optional>
#include <vector>

#include "engine/math/color.h"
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
    void ShowAgain();  // walls that are built anew have the colour of their type

    void OnCreated() override;

private:
    void Show(engine::SceneObject& whole, engine::Color color);

    struct Shown {
        engine::Ref<engine::SceneObject> object;
        engine::Color color;
    };
    std::vector<Shown> shown;
};

}  // namespace app
