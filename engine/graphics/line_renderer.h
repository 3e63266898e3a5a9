// A polyline with a width, always turned towards the camera.
#pragma once

#include <vector>

#include "engine/graphics/drawn_component.h"
#include "engine/math/color.h"
#include "engine/math/shapes.h"

namespace engine {

class LineRenderer final : public DrawnComponent {
public:
    const std::vector<Vector3>& Points() const { return points; }
    void SetPoints(std::vector<Vector3> newPoints);
    void SetPoint(int index, Vector3 point);  // of those there are
    // Whether points are in the world or, as those of a closed shape that moves along, in its object's space.
    bool IsInWorld() const { return inWorld; }
    void SetInWorld(bool world);
    bool IsClosed() const { return closed; }
    void SetClosed(bool loop);

    float Width() const { return width; }  // in metres
    void SetWidth(float metres);
    Color GetColor() const { return color; }
    void SetColor(Color newColor);

    Bounds WorldBounds() const;  // also while it is disabled

private:
    Matrix4 Placement() const override;
    void Tell(CommandBuffer& changes, uint32_t parts) override;

    std::vector<Vector3> points;
    bool inWorld = true, closed = false;
    float width = 0.05f;
    Color color;
};

}  // namespace engine
