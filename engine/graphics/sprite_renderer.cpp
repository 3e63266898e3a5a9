/*
 * Draws a sprite as a small mesh with a material of its own. Setters only store a value and mark
 * `CONTENT`; the mesh and material are brought up to date in `Tell`, which calls `Build` and then
 * sends a surface that names both. `Size` is shared by `Build` and `WorldBounds`, so the bounds
 * match what is drawn.
 */
#include "engine/graphics/sprite_renderer.h"

#include <array>

#include "engine/graphics/draw_commands.h"
#include "engine/graphics/mesh_renderer.h"

namespace engine {

// Leaves out `mesh`, `material` and `toldMaterial`, so that the copy makes its own in `Build`. If
// they were shared, a new tint or size on one renderer would overwrite the other's.
SpriteRenderer::SpriteRenderer(const SpriteRenderer& original)
    : DrawnComponent(original),
      sprite(original.sprite),
      color(original.color),
      size(original.size),
      order(original.order) {}

void SpriteRenderer::SetSprite(Shared<Sprite> newSprite) {
    Set(sprite, std::move(newSprite), CONTENT);
}

void SpriteRenderer::SetColor(Color tint) {
    Set(color, tint, CONTENT);
}

Vector2 SpriteRenderer::Size() const {
    if (size) return *size;
    // An area of 200 by 100 pixels at 100 pixels per unit gives 2 by 1; without a sprite the size
    // is zero.
    return sprite ? sprite->area.Size() / sprite->pixelsPerUnit : Vector2{};
}

void SpriteRenderer::SetSize(std::optional<Vector2> drawnSize) {
    Set(size, drawnSize, CONTENT);
}

void SpriteRenderer::SetOrder(int newOrder) {
    Set(order, newOrder, CONTENT);
}

Bounds SpriteRenderer::WorldBounds() const {
    const Vector2 drawn = Size(), pivot = sprite ? sprite->pivot : Vector2{0.5f, 0.5f};
    // From the pivot, which lies at the object's origin, to the middle: a pivot of 0, 0 and a size
    // of 2 by 1 give 1, 0.5.
    const Vector2 center = (Vector2{0.5f, 0.5f} - pivot) * drawn;
    return Bounds::Around({center.x, center.y, 0}, {drawn.x, drawn.y, 0}).Transformed(Pose().World());
}

// Three by three fields: the border keeps its width, the middle takes the rest.
void SpriteRenderer::Build() {
    // Needs a sprite with a texture, which `Tell` checks before it calls this.
    const Vector2 drawn = Size(), low = -(sprite->pivot * drawn);
    const Rect& area = sprite->area;
    const float unit = 1 / sprite->pixelsPerUnit;
    const Vector2 picture{static_cast<float>(sprite->texture->Width()),
                          static_cast<float>(sprite->texture->Height())};
    const Vector4& border = sprite->border;
    // Positions are in units, the texture coordinates below still in pixels. A left border of 10
    // pixels at 100 per unit stays 0.1 wide however far the sprite is stretched.
    const std::array xs{0.0f, border.x * unit, drawn.x - border.z * unit, drawn.x};
    const std::array ys{0.0f, border.y * unit, drawn.y - border.w * unit, drawn.y};
    const std::array us{area.Left(), area.Left() + border.x, area.Right() - border.z, area.Right()};
    const std::array vs{area.Bottom(), area.Bottom() + border.y, area.Top() - border.w, area.Top()};

    std::vector<Vector3> corners;
    std::vector<Vector2> coordinates;
    std::vector<uint32_t> triangles;
    for (int row = 0; row < 4; ++row) {
        for (int column = 0; column < 4; ++column) {
            corners.push_back({low.x + xs[column], low.y + ys[row], 0});
            coordinates.push_back({us[column] / picture.x, vs[row] / picture.y});
            // The last row and column only close the fields before them: 16 corners make 9 fields,
            // or 18 triangles.
            if (row == 3 || column == 3) continue;
            const auto a = static_cast<uint32_t>(row * 4 + column), b = a + 4;
            triangles.insert(triangles.end(), {a, b, b + 1, a, b + 1, a + 1});
        }
    }
    if (!mesh) mesh = Shared<Mesh>::Make();
    mesh->SetVertices(std::move(corners));
    mesh->SetUv(std::move(coordinates));
    mesh->SetTriangles(std::move(triangles));

    if (!material) {
        material = Shared<Material>::Make("Sprites/Default");
        material->SetDoubleSided(true);
    }
    material->SetTexture(sprite->texture);
    material->SetColor(color);
    material->SetDrawOrder(3000 + order);
}

void SpriteRenderer::Tell(CommandBuffer& changes, uint32_t parts) {
    DrawnComponent::Tell(changes, parts);
    if (!(parts & CONTENT)) return;
    const bool visible = sprite && sprite->texture;
    if (visible) Build();
    // Kept in a member because the span below points at it; a local would be gone once this
    // returns.
    toldMaterial = Name(changes, material);
    draw::Put(changes, draw::Surface{Number(), visible ? Name(changes, mesh) : 0,
                                     std::span<const uint32_t>(&toldMaterial, 1),
                                     static_cast<uint32_t>(ShadowCasting::Off), false});
}

}  // namespace engine
