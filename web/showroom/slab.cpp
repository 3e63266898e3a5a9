/*
 * Turns a flat outline with holes into a closed plate of the given thickness. `Slab` triangulates
 * the front once, reuses it shifted and reversed for the back, and joins the two with a rim along
 * the outline and each hole. `Surface` gathers all of it in shared arrays that become one mesh.
 * Outline and holes must run clockwise as seen from the front, since the rims take their direction
 * from that.
 */
#include "web/showroom/slab.h"

#include "engine/graphics/triangulate.h"

namespace showroom {

using engine::Vector2;
using engine::Vector3;

namespace {

struct Surface {
    std::vector<Vector3> vertices, normals;
    std::vector<Vector2> uv;
    std::vector<uint32_t> triangles;

    void Add(const std::vector<Vector3>& corners, const std::vector<uint32_t>& indices, Vector3 normal) {
        // Each face brings its own vertices, even where corners coincide, so that normals stay
        // separate and edges sharp. The indices count from 0 within a face and are moved up by
        // what is already there.
        const auto first = static_cast<uint32_t>(vertices.size());
        // A floor's normal is parallel to up, and their cross product would be zero, so such faces
        // measure from forward instead.
        const Vector3 across =
            Vector3::Cross(normal, std::fabs(normal.y) > 0.5f ? Vector3::Forward() : Vector3::Up());
        const Vector3 along = Vector3::Cross(across, normal);
        for (const Vector3 corner : corners) {
            vertices.push_back(corner);
            normals.push_back(normal);
            // Texture coordinates are distances in the scene, so a 5 m wall spans 5 and patterns
            // keep their size on every slab.
            uv.push_back({Vector3::Dot(corner, across), Vector3::Dot(corner, along)});
        }
        for (const uint32_t index : indices) triangles.push_back(first + index);
    }

    // The rim that joins an edge in front to the same edge behind, facing away from the material.
    void AddRim(const Outline& outline, Vector3 down) {
        for (size_t i = 0; i < outline.size(); ++i) {
            // The remainder leads from the last corner back to the first and closes the rim.
            const Vector3 a = outline[i], b = outline[(i + 1) % outline.size()];
            const Vector3 outward = Vector3::Cross(b - a, -down).Normalized();
            Add({a, b, b + down, a + down}, {0, 2, 1, 0, 3, 2}, outward);
        }
    }
};

}  // namespace

engine::Shared<engine::Mesh> Slab(const Outline& outline, const std::vector<Outline>& holes, Vector3 normal,
                                  float thickness) {
    Surface surface;
    const Vector3 down = normal * -thickness;
    const engine::Triangulation front = engine::Triangulate(outline, holes, normal);
    surface.Add(front.vertices, front.triangles, normal);

    std::vector<Vector3> behind = front.vertices;
    for (Vector3& corner : behind) corner += down;
    std::vector<uint32_t> turned = front.triangles;
    // Swapping two corners turns {0, 1, 2} into {1, 0, 2}, so that the back faces away from the
    // front.
    for (size_t i = 0; i < turned.size(); i += 3) std::swap(turned[i], turned[i + 1]);
    surface.Add(behind, turned, -normal);

    surface.AddRim(outline, down);
    // A hole's rim faces into the hole, so its outline is walked the other way round.
    for (const Outline& hole : holes) surface.AddRim({hole.rbegin(), hole.rend()}, down);

    auto mesh = engine::Shared<engine::Mesh>::Make();
    mesh->SetVertices(std::move(surface.vertices));
    mesh->SetNormals(std::move(surface.normals));
    mesh->SetUv(std::move(surface.uv));
    mesh->SetTriangles(std::move(surface.triangles));
    // Comes last, because tangents are derived from the positions, normals and texture coordinates
    // set above.
    mesh->RecalculateTangents();
    return mesh;
}

}  // namespace showroom
