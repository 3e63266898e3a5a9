// A shape made of triangles. The triangle (a, b, c) faces (b-a)×(c-a).
#pragma once

#include <cstdint>
#include <vector>

#include "engine/graphics/asset.h"
#include "engine/math/color.h"
#include "engine/math/shapes.h"

namespace engine {

class Mesh final : public Asset {
public:
    // Fills the whole mesh anew. Lists other than `vertices` may be empty or as long as it.
    void SetVertices(std::vector<Vector3> positions);
    void SetUv(std::vector<Vector2> coordinates);
    void SetNormals(std::vector<Vector3> directions);
    void SetTangents(std::vector<Vector4> directions);
    void SetColors(std::vector<Color> vertexColors);
    // Three indices a triangle. A part with a higher number than any so far adds those between as empty ones.
    void SetTriangles(std::vector<uint32_t> indices, int part = 0);
    void SetPartCount(int count);
    void Clear();

    const std::vector<Vector3>& Vertices() const { return vertices; }
    const std::vector<Vector2>& Uv() const { return uv; }
    const std::vector<Vector3>& Normals() const { return normals; }
    const std::vector<Vector4>& Tangents() const { return tangents; }
    const std::vector<Color>& Colors() const { return colors; }
    const std::vector<uint32_t>& Triangles(int part = 0) const { return parts.at(part); }
    int PartCount() const { return static_cast<int>(parts.size()); }  // part i is drawn with material i

    const Bounds& LocalBounds() const;             // of all vertices
    Bounds PartBounds(int part) const;             // of those that a part uses
    void RecalculateNormals();                     // smooth where triangles share a vertex
    void RecalculateTangents();                    // from normals and texture coordinates
    uint32_t Version() const { return version; }   // differs after every change
    // For who has to know of each change of some meshes: the count goes up when one of these has changed.
    void Watch() const { isWatched = true; }
    static uint32_t WatchedChanges() { return watchedChanges; }

    Shared<Mesh> Copy() const;

    // Around the origin, with normals and texture coordinates from 0 to 1.
    static Shared<Mesh> Box(Vector3 size = Vector3::One());
    static Shared<Mesh> Quad(Vector2 size = {1, 1});  // in the xy plane, facing back (-z)
    static Shared<Mesh> Sphere(float radius = 0.5f, int segments = 32);
    static Shared<Mesh> Cylinder(float radius = 0.5f, float height = 1, int segments = 32);

private:
    void Touch();
    void FreeContent() override { Clear(); }
    void Tell(CommandBuffer& changes, uint32_t parts) override;

    std::vector<Vector3> vertices, normals;
    std::vector<Vector2> uv;
    std::vector<Vector4> tangents;
    std::vector<Color> colors;
    std::vector<std::vector<uint32_t>> parts{1};
    uint32_t version = 0;
    mutable bool isWatched = false;
    static inline uint32_t watchedChanges = 0;
    mutable Bounds bounds;
    mutable bool boundsKnown = false;
};

}  // namespace engine
