/*
 * Computes the vertices and triangles of walls, ceiling rims and boxes. Most shapes are lists of
 * four-cornered faces in one fixed corner order, from which a helper derives the triangles; wall
 * faces with openings go through the triangulation instead. Triangles run clockwise as seen from
 * the side that shows, so the order of corners decides which way a face looks. Colliders and
 * frames get computed normals, while textured shapes set their own, with uvs and tangents.
 */
#include "app/home/rooms/cube_mesh.h"

#include "engine/graphics/triangulate.h"

namespace app {

using engine::Mesh;
using engine::Shared;
using engine::Vector2;
using engine::Vector3;

static constexpr float END_NARROWER = 0.08f;  // share of the wall's thickness

static void Fill(Mesh& mesh, std::vector<Vector3> vertices, std::vector<uint32_t> triangles) {
    // The rim's mesh is filled again and again, so the old content goes first. Normals come last
    // because they are worked out from vertices and triangles.
    mesh.Clear();
    mesh.SetVertices(std::move(vertices));
    mesh.SetTriangles(std::move(triangles));
    mesh.RecalculateNormals();
}

static Shared<Mesh> MakeMesh(std::vector<Vector3> vertices, std::vector<uint32_t> triangles) {
    auto mesh = Shared<Mesh>::Make();
    Fill(*mesh, std::move(vertices), std::move(triangles));
    return mesh;
}

// Faces of four vertices each: bottom left, bottom right, top left, top right, seen from outside.
static std::vector<uint32_t> FaceTriangles(size_t faces) {
    std::vector<uint32_t> triangles;
    triangles.reserve(faces * 6);
    for (uint32_t first = 0; first < faces * 4; first += 4) {
        // The second face starts at vertex 4 and gives 4, 6, 5 and 5, 6, 7: both clockwise,
        // sharing the diagonal from bottom right to top left.
        for (const uint32_t corner : {0, 2, 1, 1, 2, 3}) triangles.push_back(first + corner);
    }
    return triangles;
}

Shared<Mesh> CubeMesh::CreateWallMesh(const Quad& facePositions,
                                      const std::vector<std::vector<Vector3>>& openings, Vector3 normalVector,
                                      Vector3 rightVector) {
    engine::Triangulation face = engine::Triangulate(facePositions, openings, normalVector);
    std::vector<Vector2> uv;
    uv.reserve(face.vertices.size());
    // With a rightVector of length one, a vertex 2.5 m along it and 1.2 m up gets (2.5, 1.2).
    for (const Vector3 vertex : face.vertices) uv.push_back({Vector3::Dot(vertex, rightVector), vertex.y});
    auto mesh = Shared<Mesh>::Make();
    // Must stay ahead of SetVertices, which moves the vertices out and would leave no count to go
    // by.
    mesh->SetNormals(std::vector<Vector3>(face.vertices.size(), normalVector.Normalized()));
    mesh->SetVertices(std::move(face.vertices));
    mesh->SetTriangles(std::move(face.triangles));
    mesh->SetUv(std::move(uv));
    mesh->RecalculateTangents();
    return mesh;
}

Shared<Mesh> CubeMesh::CreateFrameFaces(const std::array<Vector3, 6>& outline, float height, bool showsStart,
                                        bool showsEnd) {
    const auto& [frontStart, start, backStart, frontEnd, end, backEnd] = outline;
    const Vector3 up = Vector3::Up() * height;
    std::vector<Vector3> vertices;
    // The ends are narrower than the wall: their edges would shine through the faces that meet there.
    const auto addEnd = [&](Vector3 left, Vector3 middle, Vector3 right) {
        // Each side moves 8% of the way to the middle. On a wall 0.1 m thick that is 0.004 m of
        // 0.05 m, so the end is 0.092 m wide.
        left = Vector3::Lerp(left, middle, END_NARROWER);
        right = Vector3::Lerp(right, middle, END_NARROWER);
        vertices.insert(vertices.end(), {left, middle, left + up, middle + up});
        vertices.insert(vertices.end(), {middle, right, middle + up, right + up});
    };
    if (showsStart) addEnd(backStart, start, frontStart);
    if (showsEnd) addEnd(frontEnd, end, backEnd);
    // Counted before top and bottom are added, as those are no four-cornered faces. Two visible
    // ends make 4 faces and 16 vertices; with none the list is empty.
    std::vector<uint32_t> triangles = FaceTriangles(vertices.size() / 4);

    // Top and bottom, clockwise as one sees them; in one piece, since light comes through between pieces.
    const std::array around{frontStart, start, backStart, backEnd, end, frontEnd};
    for (const bool isTop : {true, false}) {
        const auto first = static_cast<uint32_t>(vertices.size());
        for (const Vector3 corner : around) vertices.push_back(isTop ? corner + up : corner);
        // In the order of around, these are the tip at the start, two halves of the rectangle
        // between front and back, and the tip at the end.
        for (const auto& [a, b, c] :
             std::array<std::array<uint32_t, 3>, 4>{{{0, 1, 2}, {0, 2, 3}, {0, 3, 5}, {3, 4, 5}}}) {
            // The bottom swaps the last two corners to face down. With both ends shown its
            // vertices start at 22, so {0, 1, 2} becomes 22, 24, 23.
            triangles.insert(triangles.end(), {first + a, first + (isTop ? b : c), first + (isTop ? c : b)});
        }
    }
    return MakeMesh(std::move(vertices), std::move(triangles));
}

Shared<Mesh> CubeMesh::CreateFrontSquareCollider(const Quad& p) {
    return MakeMesh({p.begin(), p.end()}, FaceTriangles(1));
}

Shared<Mesh> CubeMesh::CreateBackSquareCollider(const Quad& p) {
    // The same corners as in front, wound the other way, so that the face looks backwards.
    return MakeMesh({p.begin(), p.end()}, {1, 3, 0, 0, 3, 2});
}

void CubeMesh::CreateCeilingFrameFaces(Corners inner, Corners outer, Mesh& rim) {
    std::vector<Vector3> vertices;
    // One face for each pair of neighbouring corners: a closed outline of 5 points gives 4 faces.
    // Writing i + 1 on the left keeps an empty outline from wrapping below zero. The outer outline
    // is read at the same indices and must not be shorter.
    for (size_t i = 0; i + 1 < inner.size(); ++i) {
        for (const Vector3 corner : {inner[i], inner[i + 1], outer[i], outer[i + 1]})
            vertices.push_back(corner);
    }
    std::vector<uint32_t> triangles = FaceTriangles(vertices.size() / 4);
    Fill(rim, std::move(vertices), std::move(triangles));
}

Shared<Mesh> CubeMesh::Generate8VertexPolygon(const Box& p) {
    std::vector<Vector3> vertices, normals;
    std::vector<Vector2> uv;
    // Each face has four vertices of its own, 24 for 8 corners, so that edges stay sharp and each
    // face has the whole picture.
    for (const Quad& face : {Quad{p[0], p[1], p[2], p[3]},
                             {p[1], p[5], p[3], p[7]},
                             {p[5], p[4], p[7], p[6]},
                             {p[4], p[0], p[6], p[2]},
                             {p[0], p[4], p[1], p[5]},
                             {p[2], p[3], p[6], p[7]}}) {
        vertices.insert(vertices.end(), face.begin(), face.end());
        // Up cross right points out of the face: for the front, (0, 1, 0) x (1, 0, 0) = (0, 0,
        // -1).
        normals.insert(normals.end(), 4, Vector3::Cross(face[2] - face[0], face[1] - face[0]).Normalized());
        uv.insert(uv.end(), {{0, 0}, {1, 0}, {0, 1}, {1, 1}});
    }
    auto mesh = Shared<Mesh>::Make();
    mesh->SetVertices(std::move(vertices));
    mesh->SetNormals(std::move(normals));
    mesh->SetUv(std::move(uv));
    mesh->SetTriangles(FaceTriangles(6));
    mesh->RecalculateTangents();
    return mesh;
}

Shared<Mesh> CubeMesh::CreateFrontCubeCollider(const Box& p) {
    // Two triangles for each of the six sides, over eight corners that the sides share.
    return MakeMesh({p.begin(), p.end()}, {0, 2, 1, 1, 2, 3, 1, 3, 5, 5, 3, 7, 5, 7, 4, 4, 7, 6,
                                           4, 6, 0, 0, 6, 2, 7, 3, 2, 7, 2, 6, 4, 0, 1, 4, 1, 5});
}

}  // namespace app
