// Shapes a wall's faces, with the openings of its doors and windows.
#pragma once

#include <array>
#include <optional>

#include "app/home/joining/wall_map.h"
#include "app/home/rooms/wall_joint.h"

namespace app {

class WallEntity;

class WallBuilder {
public:
    explicit WallBuilder(WallEntity& wall) : _wallEntity(wall) {}

    // From the wall's corners, thickness and height as they are now. Others at its corners change with it.
    void Create3DWall();
    // All walls at its corners meet as they are now, after one has come or gone or been hidden.
    void FitWallsAtCorners();
    static void FitWallsAtCornersOf(const std::vector<engine::Ref<WallEntity>>& walls);  // each once
    void Place();  // so that it is found where its corners are

private:
    struct Ends {
        WallJoint start, end;
        bool operator==(const Ends&) const = default;
    };
    std::optional<Ends> FindEnds() const;  // none while the wall is being drawn
    void Fit();
    void Shape();
    void ShapeColliders() const;

    WallEntity& _wallEntity;
    WallMap::Area place;
    // Of the present shape.
    std::optional<Ends> ends;
    std::array<engine::Vector3, 2> corners;
};

}  // namespace app
