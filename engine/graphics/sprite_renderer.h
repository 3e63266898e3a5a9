// Draws a tinted sprite in its object's xy plane.
#pragma once

#include <optional>

#include "engine/graphics/drawn_component.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"
#include "engine/graphics/sprite.h"

namespace engine {

class SpriteRenderer final : public DrawnComponent {
public:
    SpriteRenderer() = default;
    SpriteRenderer(const SpriteRenderer& original);

    Shared<Sprite> GetSprite() const { return sprite; }
    void SetSprite(Shared<Sprite> newSprite);
    Color GetColor() const { return color; }
    void SetColor(Color tint);
    // In units of its object; unless set, the sprite's own size.
    Vector2 Size() const;
    void SetSize(std::optional<Vector2> drawnSize);
    int Order() const { return order; }  // among sprites: higher ones over lower ones
    void SetOrder(int newOrder);

    Bounds WorldBounds() const;  // also while it is disabled

private:
    void Tell(CommandBuffer& changes, uint32_t parts) override;
    void Build();

    Shared<Sprite> sprite;
    Color color;
    std::optional<Vector2> size;
    int order = 0;
    Shared<Mesh> mesh;
    Shared<Material> material;
    uint32_t toldMaterial = 0;
};

}  // namespace engine
