// Draws rings, arcs and discs into a mesh, later ones over earlier ones. Angles are degrees, clockwise from
// the top.
#pragma once

#include "engine/graphics/mesh.h"

namespace app {

class RoundDrawing {
public:
    enum class Plane { Floor, Screen };  // seen from above, or by whoever looks along z
    explicit RoundDrawing(Plane plane) : plane(plane) {}

    // Between two distances from the middle, with soft edges as wide as a unit.
    void AddArc(float inner, float outer, engine::Color color, float from = 0, float to = 360);
    void AddDisc(float radius, engine::Color color) { AddArc(0, radius, color); }
    void AddTriangle(engine::Vector2 a, engine::Vector2 b, engine::Vector2 c, engine::Color color);
    engine::Shared<engine::Mesh> Finish();

private:
    void AddBand(float inner, engine::Color innerColor, float outer, engine::Color outerColor, float from,
                 float to);
    uint32_t AddPoint(engine::Vector2 point, engine::Color color);

    Plane plane;
    std::vector<engine::Vector3> vertices;
    std::vector<engine::Color> colors;
    std::vector<uint32_t> triangles;
};

}  // namespace app
