// A coloured line around everything drawn on its object and below, over the finished picture.
#pragma once

#include "engine/graphics/drawn_component.h"
#include "engine/math/color.h"
#include "engine/object/layers.h"

namespace engine {

class Outline final : public DrawnComponent {
public:
    float Width() const { return width; }  // in interface units
    void SetWidth(float newWidth);
    Color GetColor() const { return color; }
    void SetColor(Color newColor);
    // Usually it is seen through everything; not through what is drawn on these layers.
    void SetHiddenBy(LayerMask layers);

    void OnEnabled() override;
    void OnDisabled() override;

    // Something drawn has appeared or gone, perhaps below an outlined object.
    static void SurfacesChanged();

private:
    void Tell(CommandBuffer& changes, uint32_t parts) override;

    float width = 3;
    Color color{0.086f, 0.467f, 1, 1};
    LayerMask hiddenBy = 0;
    std::vector<uint32_t> surfaces;
};

}  // namespace engine
