// A part of a texture, shown as a flat picture in the scene or in the interface.
#pragma once

#include "engine/graphics/texture.h"

namespace engine {

class Sprite final : public Asset {
public:
    Shared<Texture> texture;
    Rect area;                  // in pixels of the texture, from its lower left
    Vector2 pivot{0.5f, 0.5f};  // within the area, 0 to 1
    Vector4 border;             // widths kept when stretched: left, bottom, right, top
    float pixelsPerUnit = 100;

    explicit Sprite(Shared<Texture> picture);  // all of it
    Sprite(Shared<Texture> picture, Rect area, Vector2 pivot = {0.5f, 0.5f});

private:
    void FreeContent() override { texture = nullptr; }
    void Tell(CommandBuffer&, uint32_t) override {}
};

}  // namespace engine
