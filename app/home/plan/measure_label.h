// A figure in the scene, on a field of colour: turned to whoever looks, and as big on the screen at every
// zoom.
#pragma once

#include "engine/graphics/mesh_renderer.h"
#include "engine/graphics/scene_label.h"
#include "engine/object/scene_object.h"

namespace app {

class MeasureLabel final : public engine::Component {
public:
    static MeasureLabel& Make(engine::SceneObject& parent);  // on its layer
    static bool IsAt(engine::Vector2 place);                 // whether one is seen there, on the screen

    void SetText(std::string text);
    void SetColors(engine::Color field, engine::Color letters);
    engine::Vector2 Size() const;  // in interface units
    const std::string& Text() const { return Get<engine::SceneLabel>()->Text(); }

    void OnEnabled() override { Face(); }
    void OnAfterFrame() override { Face(); }

private:
    void Face();
};

}  // namespace app
