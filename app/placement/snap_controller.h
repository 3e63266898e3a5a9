// Where a dragged corner, wall or room falls into place: at whole metres, on neighbours' corners and walls,
// and in line with other corners.
#pragma once

#include <optional>

#include "app/placement/floor_plan.h"

namespace app {

// What a point is in line with: corners at the same x, and at the same z.
struct SnapLines {
    std::optional<float> x, z;
    bool operator==(const SnapLines&) const = default;
};

struct SnappedCorner {
    engine::Vector3 position;
    SnapLines lines;
};
struct SnappedShape {
    engine::Vector3 offset;        // of all its points alike
    std::vector<SnapLines> lines;  // of each point
};
struct WallFoot {
    PlanPlace wall;
    engine::Vector3 position;  // on its middle line
};

// Made when a drag begins. Every answer keeps the heights that it was asked with.
class SnapController {
public:
    // What is dragged, corners of neighbours that come along included, doesn't snap to itself.
    // Where the plan is shown small, it has to be less exact: all distances are that many times as long.
    explicit SnapController(const FloorPlan& plan, std::span<const PlanPlace> dragged = {},
                            float widening = 1);

    // The walls at the corner end at the neighbours; they get whole lengths between their faces.
    SnappedCorner SnapCorner(engine::Vector3 pointer, std::span<const engine::Vector3> neighbours) const;
    // The wall only moves in this direction, either way.
    SnappedShape SnapWall(engine::Vector3 start, engine::Vector3 end, engine::Vector3 direction) const;
    SnappedShape SnapRoom(std::span<const engine::Vector3> corners) const;
    // The nearest wall with a face towards the point, for what hangs there: of those that can be seen.
    std::optional<WallFoot> SnapToWall(engine::Vector3 point, float range) const;

private:
    struct Wall {
        PlanPlace place;
        engine::Vector3 start, direction;
        float length;
        WallOutline faces;
    };
    struct Foot {
        const Wall* wall = nullptr;
        engine::Vector3 position;
    };
    // The nearest corners in line; null where there is none.
    struct Alignment {
        const engine::Vector3 *sameX = nullptr, *sameZ = nullptr;
        float reach = 0;  // from where a corner itself attracts
        engine::Vector3 Apply(engine::Vector3 point) const;
        SnapLines LinesAt(engine::Vector3 point) const;
    };

    Alignment Align(engine::Vector3 point) const;
    const engine::Vector3* NearestCorner(engine::Vector3 point) const;
    Foot NearestWall(engine::Vector3 point, float range, bool canBeHidden = true) const;
    std::optional<engine::Vector3> SnapWallEnd(engine::Vector3 end, engine::Vector3 direction,
                                               const Alignment& alignment) const;

    float widening;
    std::vector<engine::Vector3> cornersByX, cornersByZ;
    PlanCells<Wall> walls;
};

}  // namespace app
