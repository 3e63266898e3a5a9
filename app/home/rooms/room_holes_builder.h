// The shapes of a room's floor and ceiling, and its size.
#pragma once

#include <span>
#include <vector>

#include "engine/graphics/mesh.h"

namespace app {

class RoomHolesBuilder {
public:
    using Outline = std::vector<engine::Vector3>;  // only x and z count

    static void BuildFloorWithHoles(const Outline& corners, const std::vector<Outline>& holes,
                                    engine::Mesh& floor);

    struct Ceiling {
        engine::Mesh &interior, &exterior, &exteriorCollider;  // seen from below, from below and from above
        engine::Mesh& rim;                                     // between the first two
    };
    static void BuildCeilingWithHoles(const Outline& corners, float height, float thickness,
                                      const Ceiling& ceiling);

    // In square metres, of the corners where the inner faces of the walls meet.
    static float CalculateRoomArea(const Outline& insideCorners);

    // Leaves out the corners in the middle of a straight line.
    static Outline CleanRoomVertices(const Outline& corners);
};

}  // namespace app
