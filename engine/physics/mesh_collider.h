// The triangles of a mesh: a surface that is met from its front, with holes where the mesh has them. A convex
// one is solid and fills the hull around all vertices. Pressed flat by a scale of zero, it has no shape.
#pragma once

#include "engine/graphics/mesh.h"
#include "engine/physics/collider.h"

namespace engine {

class TriangleTree;

class MeshCollider final : public Collider {
public:
    // Takes the mesh that its object draws, if there is one.
    MeshCollider() = default;
    explicit MeshCollider(Shared<Mesh> mesh, bool convex = false) : mesh(std::move(mesh)), convex(convex) {}

    Shared<Mesh> GetMesh() const { return mesh; }
    void SetMesh(Shared<Mesh> newMesh);
    bool IsConvex() const { return convex; }
    void SetConvex(bool makeConvex);

    void OnCreated() override;

    std::optional<Impact> Cast(const Ray& ray, float length) const override;
    Sweep Meet(const Box& moving, Vector3 direction, float length, Impact& impact) const override;
    bool Overlaps(const Box& box) const override;
    bool Overlaps(const Capsule& capsule) const override;
    // Two meshes never meet: as a trigger, a mesh notices boxes and spheres only.
    bool Overlaps(const Collider& other) const override;

private:
    Bounds Place() override;
    bool IsOutdated() const override;
    Vector3 Closest(Vector3 point) const override;

    const TriangleTree& Tree() const;  // made when the first search comes near
    Triangle InWorld(const Triangle& triangle) const;
    template <class Test>
    bool AnyTriangle(const Bounds& localArea, const Test& test) const;
    bool Fills(Vector3 point) const;

    Shared<Mesh> mesh;
    bool convex = false;
    uint32_t placedMesh = 0, placedVersion = 0;
    Affine world, inverse;
    bool mirrored = false;
    mutable std::shared_ptr<const TriangleTree> tree;
};

}  // namespace engine
