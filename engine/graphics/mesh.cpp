/*
 * Keeps a shape's vertex lists and its triangles by part, derives bounds, normals and tangents
 * from them, and builds box, quad, sphere and cylinder. A setter replaces a whole list and ends in
 * Touch(), which counts the change, drops the cached bounds and reports it; Tell() then writes the
 * current lists out for drawing. Vertices have to be set before the triangles that name them, and
 * tangents are worked out after normals and texture coordinates.
 */
#include "engine/graphics/mesh.h"

#include <stdexcept>

#include "engine/graphics/draw_commands.h"

namespace engine {

void Mesh::SetVertices(std::vector<Vector3> positions) {
    vertices = std::move(positions);
    Touch();
}

void Mesh::SetUv(std::vector<Vector2> coordinates) {
    uv = std::move(coordinates);
    Touch();
}

void Mesh::SetNormals(std::vector<Vector3> directions) {
    normals = std::move(directions);
    Touch();
}

void Mesh::SetTangents(std::vector<Vector4> directions) {
    tangents = std::move(directions);
    Touch();
}

void Mesh::SetColors(std::vector<Color> vertexColors) {
    colors = std::move(vertexColors);
    Touch();
}

// Both checks come before the first change, so a refused list leaves the mesh as it was. With six
// vertices, index 5 passes and 6 throws.
void Mesh::SetTriangles(std::vector<uint32_t> indices, int part) {
    if (indices.size() % 3 != 0) throw std::invalid_argument("Triangles have three corners each");
    for (const uint32_t index : indices) {
        if (index >= vertices.size())
            throw std::out_of_range("A triangle names a vertex that the mesh lacks");
    }
    // Part 2 of a mesh with one part makes three, of which part 1 is empty. A negative part adds
    // nothing and throws in at() below.
    if (part >= PartCount()) parts.resize(part + 1);
    parts.at(part) = std::move(indices);
    Touch();
}

void Mesh::SetPartCount(int count) {
    parts.resize(count);
    Touch();
}

void Mesh::Clear() {
    vertices.clear();
    normals.clear();
    uv.clear();
    tangents.clear();
    colors.clear();
    // One empty part remains, as in a new mesh, so that Triangles() and PartBounds() still find
    // part 0.
    parts.assign(1, {});
    Touch();
}

// Worked out on the first call after a change and then kept, which is why a const method may write
// these two mutable members.
const Bounds& Mesh::LocalBounds() const {
    if (!boundsKnown) {
        bounds = {};
        for (const Vector3 vertex : vertices) bounds.Include(vertex);
        boundsKnown = true;
    }
    return bounds;
}

// Computed anew on each call, so a caller that needs it often should keep the result. An unknown
// part throws.
Bounds Mesh::PartBounds(int part) const {
    Bounds box;
    for (const uint32_t index : parts.at(part)) box.Include(vertices[index]);
    return box;
}

// Adds up, for each vertex, the facings of the triangles of all parts that use it. An edge stays
// hard only where its triangles have separate vertices in the same place, as those of Box() do.
void Mesh::RecalculateNormals() {
    std::vector<Vector3> sums(vertices.size());
    for (const auto& triangles : parts) {
        for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
            const uint32_t a = triangles[i], b = triangles[i + 1], c = triangles[i + 2];
            // Not of length one, so that large triangles count for more.
            const Vector3 facing = Vector3::Cross(vertices[b] - vertices[a], vertices[c] - vertices[a]);
            for (const uint32_t corner : {a, b, c}) sums[corner] += facing;
        }
    }
    for (Vector3& sum : sums) {
        // Vector3 takes very short ones for zero, but small triangles face somewhere too.
        const float length = sum.Length();
        // A vertex that no triangle uses has a sum of zero and would divide by it; it points up
        // instead.
        sum = length > 0 ? sum / length : Vector3::Up();
    }
    SetNormals(std::move(sums));
}

// Finds for each triangle the directions in space in which u and v grow, sums them at the corners,
// and makes the sum for u perpendicular to the normal. Without one normal and one texture
// coordinate per vertex it leaves the mesh alone.
void Mesh::RecalculateTangents() {
    if (uv.size() != vertices.size() || normals.size() != vertices.size()) return;
    std::vector<Vector3> alongU(vertices.size()), alongV(vertices.size());
    for (const auto& triangles : parts) {
        for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
            const uint32_t a = triangles[i], b = triangles[i + 1], c = triangles[i + 2];
            const Vector3 p = vertices[b] - vertices[a], q = vertices[c] - vertices[a];
            const Vector2 s = uv[b] - uv[a], t = uv[c] - uv[a];
            const float area = Vector2::Cross(s, t);
            // The texture coordinates of such a triangle lie on one line or point, so they give no
            // direction, and the division below would fail.
            if (area == 0) continue;
            // Solves p = u·s.x + v·s.y and q = u·t.x + v·t.y. In a 1 × 1 quad, p = (0, 1, 0), q =
            // (1, 1, 0), s = (0, 1) and t = (1, 1): the area is -1, u = (1, 0, 0) and v = (0, 1,
            // 0).
            const Vector3 u = (p * t.y - q * s.y) / area, v = (q * s.x - p * t.x) / area;
            for (const uint32_t corner : {a, b, c}) alongU[corner] += u, alongV[corner] += v;
        }
    }
    std::vector<Vector4> directions(vertices.size());
    for (size_t i = 0; i < vertices.size(); ++i) {
        const Vector3 tangent = Vector3::ProjectOnPlane(alongU[i], normals[i]).Normalized();
        // The sign in w lets normal × tangent × w point the way v grows, also where a texture is
        // mirrored.
        const bool mirrored = Vector3::Dot(Vector3::Cross(normals[i], tangent), alongV[i]) < 0;
        directions[i] = {tangent.x, tangent.y, tangent.z, mirrored ? -1.0f : 1.0f};
    }
    SetTangents(std::move(directions));
}

// Fills the lists without the setters, so the copy counts its versions from its own start, isn't
// watched, and works out its bounds when first asked.
Shared<Mesh> Mesh::Copy() const {
    auto copy = Shared<Mesh>::Make();
    copy->name = name;
    copy->vertices = vertices;
    copy->normals = normals;
    copy->uv = uv;
    copy->tangents = tangents;
    copy->colors = colors;
    copy->parts = parts;
    return copy;
}

// Each of the six faces has four vertices of its own, 24 in all, because faces that meet at a
// corner need different normals there.
Shared<Mesh> Mesh::Box(Vector3 size) {
    std::vector<Vector3> corners, directions;
    std::vector<Vector2> coordinates;
    std::vector<uint32_t> triangles;
    const Vector3 axes[] = {Vector3::Right(), Vector3::Up(), Vector3::Forward()};
    for (int axis = 0; axis < 3; ++axis) {
        for (const float side : {-1.0f, 1.0f}) {
            const Vector3 facing = axes[axis] * side;
            // Seen from outside, `across` runs to the right and `up` upward: across × up points inward.
            const Vector3 up = axis == 1 ? Vector3::Forward() * side : Vector3::Up();
            // For the face towards -z, (0, 0, -1) × (0, 1, 0) gives (1, 0, 0). Top and bottom need
            // another `up`, as Up() is parallel to their facing and the product would be zero.
            const Vector3 across = Vector3::Cross(facing, up);
            const auto first = static_cast<uint32_t>(corners.size());
            for (const Vector2 corner : {Vector2{0, 0}, {0, 1}, {1, 1}, {1, 0}}) {
                // Turns 0 and 1 into -1 and 1: on the face towards -z, corner (0, 1) becomes (-1,
                // 1, -1), which half the size then scales.
                const Vector3 way = facing + across * (2 * corner.x - 1) + up * (2 * corner.y - 1);
                corners.push_back(Vector3::Scale(way, size) * 0.5f);
                directions.push_back(facing);
                coordinates.push_back(corner);
            }
            for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) triangles.push_back(first + corner);
        }
    }
    auto mesh = Shared<Mesh>::Make();
    mesh->SetVertices(std::move(corners));
    mesh->SetNormals(std::move(directions));
    mesh->SetUv(std::move(coordinates));
    mesh->SetTriangles(std::move(triangles));
    return mesh;
}

Shared<Mesh> Mesh::Quad(Vector2 size) {
    const float x = size.x / 2, y = size.y / 2;
    auto mesh = Shared<Mesh>::Make();
    mesh->SetVertices({{-x, -y, 0}, {-x, y, 0}, {x, y, 0}, {x, -y, 0}});
    mesh->SetNormals(std::vector<Vector3>(4, Vector3::Back()));
    mesh->SetUv({{0, 0}, {0, 1}, {1, 1}, {1, 0}});
    mesh->SetTriangles({0, 1, 2, 0, 2, 3});
    return mesh;
}

namespace {

// A grid of vertices that is bent into a surface: `columns` × `rows` cells, triangles on the side where
// right × up of the grid points inward.
std::vector<uint32_t> GridTriangles(uint32_t columns, uint32_t rows, uint32_t first = 0) {
    std::vector<uint32_t> triangles;
    for (uint32_t row = 0; row < rows; ++row) {
        for (uint32_t column = 0; column < columns; ++column) {
            // A row has one vertex more than it has cells. With 32 columns, the first cell of row
            // 1 has a = 33 and b = 66, the vertex one row further up.
            const uint32_t a = first + row * (columns + 1) + column, b = a + columns + 1;
            for (const uint32_t corner : {a, b, b + 1, a, b + 1, a + 1}) triangles.push_back(corner);
        }
    }
    return triangles;
}

}  // namespace

// The last column repeats the places of the first with u = 1 instead of 0, so that the texture
// closes without running backwards. With 32 segments there are 17 rows of 33 vertices.
Shared<Mesh> Mesh::Sphere(float radius, int segments) {
    const int rows = segments / 2;
    std::vector<Vector3> corners, directions;
    std::vector<Vector2> coordinates;
    for (int row = 0; row <= rows; ++row) {
        // Runs from -π/2 at the lower pole to π/2 at the upper one. All vertices of a pole's row
        // share one place, so one triangle of each cell there has no area.
        const float height = (static_cast<float>(row) / rows - 0.5f) * PI;
        for (int column = 0; column <= segments; ++column) {
            // Seen from outside, the way to the right is the one in which the angle falls.
            const float turn = -2 * PI * column / segments;
            const Vector3 facing{std::cos(height) * std::sin(turn), std::sin(height),
                                 std::cos(height) * std::cos(turn)};
            directions.push_back(facing);
            corners.push_back(facing * radius);
            coordinates.push_back({static_cast<float>(column) / segments, static_cast<float>(row) / rows});
        }
    }
    auto mesh = Shared<Mesh>::Make();
    mesh->SetVertices(std::move(corners));
    mesh->SetNormals(std::move(directions));
    mesh->SetUv(std::move(coordinates));
    mesh->SetTriangles(GridTriangles(segments, rows));
    return mesh;
}

// The wall and the two ends have separate vertices, since their normals differ at the rim. With 32
// segments that makes 66 for the wall and 34 for each end.
Shared<Mesh> Mesh::Cylinder(float radius, float height, int segments) {
    std::vector<Vector3> corners, directions;
    std::vector<Vector2> coordinates;
    const auto around = [&](int column) {
        const float turn = -2 * PI * column / segments;
        return Vector3{std::sin(turn), 0, std::cos(turn)};
    };
    for (const float end : {0.0f, 1.0f}) {
        for (int column = 0; column <= segments; ++column) {
            const Vector3 facing = around(column);
            corners.push_back(facing * radius + Vector3::Up() * (height * (end - 0.5f)));
            directions.push_back(facing);
            coordinates.push_back({static_cast<float>(column) / segments, end});
        }
    }
    // The wall's vertices were added first, so its grid starts at index 0; the ends count from
    // `middle`.
    std::vector<uint32_t> triangles = GridTriangles(segments, 1);
    for (const float side : {-1.0f, 1.0f}) {
        const auto middle = static_cast<uint32_t>(corners.size());
        const Vector3 center = Vector3::Up() * (side * height / 2);
        corners.push_back(center);
        directions.push_back(Vector3::Up() * side);
        coordinates.push_back({0.5f, 0.5f});
        for (int column = 0; column <= segments; ++column) {
            const Vector3 way = around(column);
            corners.push_back(center + way * radius);
            directions.push_back(Vector3::Up() * side);
            coordinates.push_back({0.5f + way.x / 2, 0.5f + way.z / 2});
        }
        // The rim begins one place after the middle, hence column 1. The last `next` is the
        // repeated rim vertex that closes the circle.
        for (int column = 1; column <= segments; ++column) {
            const uint32_t here = middle + column, next = here + 1;
            // Seen from above and from below, the rim runs in opposite directions, so the order is
            // swapped to let both ends face outward.
            for (const uint32_t corner : {middle, side > 0 ? next : here, side > 0 ? here : next}) {
                triangles.push_back(corner);
            }
        }
    }
    auto mesh = Shared<Mesh>::Make();
    mesh->SetVertices(std::move(corners));
    mesh->SetNormals(std::move(directions));
    mesh->SetUv(std::move(coordinates));
    mesh->SetTriangles(std::move(triangles));
    return mesh;
}

void Mesh::Touch() {
    ++version;
    // Adds 1 for a watched mesh and 0 for others.
    watchedChanges += isWatched;
    boundsKnown = false;
    Change(EVERYTHING);
}

// Sends the whole mesh whichever parts are asked for: first the vertex lists, then the triangles
// part by part under the same number.
void Mesh::Tell(CommandBuffer& changes, uint32_t) {
    const Bounds& box = LocalBounds();
    // A list that doesn't fit the vertices, as in the middle of a refill, is none.
    const auto fitting = [&](const auto& list) {
        return list.size() == vertices.size() ? draw::List(list) : decltype(draw::List(list))();
    };
    draw::Put(changes, draw::Mesh{Number(), vertices, fitting(normals), fitting(uv), fitting(colors),
                                  box.Center() - box.Size() / 2, box.Center() + box.Size() / 2});
    for (const auto& triangles : parts) draw::Put(changes, draw::MeshPart{Number(), triangles});
}

}  // namespace engine
