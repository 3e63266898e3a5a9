// The triangles of a mesh: a surface that can be hit from its front, with holes where the mesh has them. A
// convex one is solid and fills the hull around all vertices.
#pragma once

#include "engine/graphics/mesh.h"
#include "engine/physics/collider.h"

namespace engine {

class MeshCollider final : public Collider {
public:
    // Takes the mesh that its object draws, if there is one.
    MeshCollider() = default;
    explicit MeshCollider(Shared<Mesh> mesh, bool convex = false);

    Shared<Mesh> GetMesh() const { return mesh; }
    void SetMesh(Shared<Mesh> newMesh);
    bool IsConvex() const { return convex; }
    void SetConvex(bool makeConvex);

    void OnCreated() override;

private:
    Shared<Mesh> mesh;
    bool convex = false;
};

}  // namespace engine
