#include "engine/graphics/line_renderer.h"

#include "engine/graphics/draw_commands.h"

namespace engine {

void LineRenderer::SetPoints(std::vector<Vector3> newPoints) {
    points = std::move(newPoints);
    Change(CONTENT);
}

void LineRenderer::SetPoint(int index, Vector3 point) {
    points.at(index) = point;
    Change(CONTENT);
}

void LineRenderer::SetInWorld(bool world) {
    Set(inWorld, world, PLACE);
}

void LineRenderer::SetClosed(bool loop) {
    Set(closed, loop, CONTENT);
}

void LineRenderer::SetWidth(float metres) {
    Set(width, metres, CONTENT);
}

void LineRenderer::SetColor(Color newColor) {
    Set(color, newColor, CONTENT);
}

Bounds LineRenderer::WorldBounds() const {
    Bounds bounds;
    const Matrix4 placement = Placement();
    for (const Vector3 point : points) bounds.Include(placement.Point(point));
    const Vector3 half = Vector3::One() * (width / 2);
    return bounds.IsEmpty() ? bounds : Bounds{bounds.min - half, bounds.max + half};
}

Matrix4 LineRenderer::Placement() const {
    return inWorld ? Matrix4{} : DrawnComponent::Placement();
}

void LineRenderer::Tell(CommandBuffer& changes, uint32_t parts) {
    DrawnComponent::Tell(changes, parts);
    if (parts & CONTENT) draw::Put(changes, draw::Line{Number(), points, width, color, closed});
}

}  // namespace engine
