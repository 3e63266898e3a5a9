/*
 * Turns the corners of a room into the meshes of its floor and ceiling, and measures the room.
 * Both builders first run the outline through CleanRoomVertices, set it to one height and let Fill
 * triangulate it into a mesh that the caller passes in. Nothing is kept between calls. The area is
 * computed from the corners as given, without cleaning them.
 */
#include "app/home/rooms/room_holes_builder.h"

#include <algorithm>

#include "app/home/rooms/cube_mesh.h"
#include "engine/graphics/triangulate.h"

namespace app {

using engine::Mesh;
using engine::Vector3;

static RoomHolesBuilder::Outline AtHeight(RoomHolesBuilder::Outline corners, float height) {
    for (Vector3& corner : corners) corner.y = height;
    return corners;
}

// Refills the mesh: its renderer and collider hold on to it.
static void Fill(Mesh& mesh, const RoomHolesBuilder::Outline& outline,
                 const std::vector<RoomHolesBuilder::Outline>& holes, Vector3 facing) {
    engine::Triangulation surface = engine::Triangulate(outline, holes, facing);
    std::vector<engine::Vector2> uv;
    uv.reserve(surface.vertices.size());
    for (const Vector3 vertex : surface.vertices) uv.push_back({vertex.x, vertex.z});
    // Counted before the vertices are moved out below, since the normals need one entry for each
    // of them.
    const size_t count = surface.vertices.size();
    mesh.Clear();
    mesh.SetVertices(std::move(surface.vertices));
    mesh.SetTriangles(std::move(surface.triangles));
    mesh.SetNormals(std::vector<Vector3>(count, facing));
    mesh.SetUv(std::move(uv));
    mesh.RecalculateTangents();
}

void RoomHolesBuilder::BuildFloorWithHoles(const Outline& corners, const std::vector<Outline>& holes,
                                           Mesh& floor) {
    Fill(floor, AtHeight(CleanRoomVertices(corners), 0), holes, Vector3::Up());
}

void RoomHolesBuilder::BuildCeilingWithHoles(const Outline& corners, float height, float thickness,
                                             const Ceiling& ceiling) {
    Outline clean = CleanRoomVertices(corners);
    std::reverse(clean.begin(), clean.end());
    Outline lower = AtHeight(clean, height - thickness), upper = AtHeight(clean, height);
    Fill(ceiling.interior, lower, {}, Vector3::Down());
    Fill(ceiling.exterior, upper, {}, Vector3::Down());
    Fill(ceiling.exteriorCollider, lower, {}, Vector3::Up());

    // The rim also needs the way from the last corner back to the first, so the first is repeated,
    // but only after the surfaces above were filled from outlines without a repeated corner.
    lower.push_back(lower.front());
    upper.push_back(upper.front());
    CubeMesh::CreateCeilingFrameFaces(lower, upper, ceiling.rim);
}

float RoomHolesBuilder::CalculateRoomArea(const Outline& insideCorners) {
    double twice = 0;
    // Each edge adds the cross product of its ends. For (0, 0), (0, 3), (4, 3), (4, 0) that is 0 -
    // 12 - 12 + 0 = -24, hence 12. The outline may run either way round, and no corners give 0.
    for (size_t i = 0; i < insideCorners.size(); ++i) {
        const Vector3 a = insideCorners[i], b = insideCorners[(i + 1) % insideCorners.size()];
        twice += double{a.x} * b.z - double{b.x} * a.z;
    }
    return static_cast<float>(std::fabs(twice) / 2);
}

// Also where the line turns back on itself.
static bool IsOnTheWay(Vector3 from, Vector3 corner, Vector3 to) {
    return (corner - from).Normalized() == (to - from).Normalized();
}

RoomHolesBuilder::Outline RoomHolesBuilder::CleanRoomVertices(const Outline& corners) {
    Outline clean;
    for (const Vector3 corner : corners) {
        // One corner can take out several: with 0, 3, -1 and 1 on one line, the 1 removes -1 and
        // then 3.
        while (clean.size() > 1 && IsOnTheWay(clean[clean.size() - 2], clean.back(), corner))
            clean.pop_back();
        clean.push_back(corner);
    }
    // Where the outline closes.
    while (clean.size() > 3 && IsOnTheWay(clean[clean.size() - 2], clean.back(), clean[0])) clean.pop_back();
    while (clean.size() > 3 && IsOnTheWay(clean.back(), clean[0], clean[1])) clean.erase(clean.begin());
    return clean;
}

}  // namespace app
