/*
 * Collects coloured points and triangles and hands them over as one mesh. Arcs and discs are built
 * from bands, strips between two distances whose colours may differ, which is how the soft edges
 * fade. Triangles keep the order in which they were added.
 */
#include "app/editing/dragging/round_drawing.h"

namespace app {

using engine::Color;
using engine::Vector2;

static constexpr float STEP = 4;  // degrees between two corners of what looks round

static Vector2 Direction(float angle) {
    return {std::sin(angle * engine::RADIANS), std::cos(angle * engine::RADIANS)};
}

uint32_t RoundDrawing::AddPoint(Vector2 point, Color color) {
    vertices.push_back(plane == Plane::Floor ? engine::Vector3{point.x, 0, point.y}
                                             : engine::Vector3{point.x, point.y, 0});
    colors.push_back(color);
    return static_cast<uint32_t>(vertices.size() - 1);
}

void RoundDrawing::AddBand(float inner, Color innerColor, float outer, Color outerColor, float from,
                           float to) {
    // A full circle gets 90 steps; an arc narrower than a step still gets one.
    const int steps = std::max(1, engine::RoundToInt((to - from) / STEP));
    for (int i = 0; i <= steps; ++i) {
        const Vector2 direction =
            Direction(engine::Lerp(from, to, static_cast<float>(i) / static_cast<float>(steps)));
        const uint32_t near = AddPoint(direction * inner, innerColor);
        const uint32_t far = AddPoint(direction * outer, outerColor);
        // Each step adds two points, so the previous pair lies two places back; the first step has
        // none to join.
        if (i > 0) triangles.insert(triangles.end(), {near - 2, far - 2, far, near - 2, far, near});
    }
}

void RoundDrawing::AddArc(float inner, float outer, Color color, float from, float to) {
    constexpr float SOFT = 0.5f;
    const Color clear = color.WithAlpha(0);
    if (inner > 0) AddBand(inner - SOFT, clear, inner + SOFT, color, from, to);
    // From 10 to 12 the solid part is 10.5 to 11.5, with a fade across each edge. At inner 0 there
    // is no inner edge, and the colour starts in the middle.
    AddBand(inner > 0 ? inner + SOFT : 0, color, outer - SOFT, color, from, to);
    AddBand(outer - SOFT, color, outer + SOFT, clear, from, to);
}

void RoundDrawing::AddTriangle(Vector2 a, Vector2 b, Vector2 c, Color color) {
    const uint32_t first = AddPoint(a, color), second = AddPoint(b, color), third = AddPoint(c, color);
    // Corners may come in either order; swapping two gives the same clockwise winding as the
    // bands.
    const bool isClockwise = Vector2::Cross(b - a, c - a) < 0;
    triangles.insert(triangles.end(), {first, isClockwise ? second : third, isClockwise ? third : second});
}

engine::Shared<engine::Mesh> RoundDrawing::Finish() {
    auto mesh = engine::Shared<engine::Mesh>::Make();
    // The lists are moved out, so Finish ends the drawing's use.
    mesh->SetVertices(std::move(vertices));
    mesh->SetColors(std::move(colors));
    mesh->SetTriangles(std::move(triangles));
    return mesh;
}

}  // namespace app
