// The shapes of walls, ceiling rims and boxes.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "engine/graphics/mesh.h"

namespace app {

class CubeMesh {
public:
    using Corners = std::span<const engine::Vector3>;
    using Quad = std::array<engine::Vector3, 4>;
    using Box = std::array<engine::Vector3, 8>;

    // --- Walls ---
    // A face from its outline, without what its openings cut out, which are projected onto it. The picture
    // repeats every metre, measured from the world's origin, so that it goes on over walls in line.
    static engine::Shared<engine::Mesh> CreateWallMesh(
        const Quad& facePositions, const std::vector<std::vector<engine::Vector3>>& openings,
        engine::Vector3 normalVector, engine::Vector3 rightVector);
    // Top and bottom of a wall that stands on this outline: front, middle and back of its start, then of its
    // end. And those of its ends that can be seen.
    static engine::Shared<engine::Mesh> CreateFrameFaces(const std::array<engine::Vector3, 6>& outline,
                                                         float height, bool showsStart, bool showsEnd);
    // From the bottom corners to the top ones; seen from behind for the back.
    static engine::Shared<engine::Mesh> CreateFrontSquareCollider(const Quad& positionVerts);
    static engine::Shared<engine::Mesh> CreateBackSquareCollider(const Quad& positionVerts);

    // --- Ceilings ---
    // What closes the gap between the two outlines, which have as many corners and end where they began.
    static void CreateCeilingFrameFaces(Corners ceilingMeshVerts, Corners exteriorCeilingMeshVerts,
                                        engine::Mesh& rim);

    // --- Boxes ---
    // Corners: bottom left, bottom right, top left, top right in front, then the same behind them.
    // The first has a picture on each face.
    static engine::Shared<engine::Mesh> Generate8VertexPolygon(const Box& positionVerts);
    static engine::Shared<engine::Mesh> CreateFrontCubeCollider(const Box& positionVerts);
};

}  // namespace app
