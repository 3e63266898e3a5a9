// Draws a mesh where its object stands.
#pragma once

#include <vector>

#include "engine/graphics/drawn_component.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"

namespace engine {

// OfSunOnly: lamps shine through it, as through one whose light begins inside.
enum class ShadowCasting { Off, On, TwoSided, ShadowsOnly, OfSunOnly };

class MeshRenderer final : public DrawnComponent {
public:
    MeshRenderer() = default;
    MeshRenderer(const MeshRenderer& original);
    explicit MeshRenderer(Shared<Mesh> mesh, Shared<Material> material = nullptr);

    Shared<Mesh> GetMesh() const { return mesh; }
    void SetMesh(Shared<Mesh> newMesh);

    // The shared material of a part: whoever changes it changes all its users.
    Shared<Material> SharedMaterial(int part = 0) const;
    const std::vector<Shared<Material>>& SharedMaterials() const { return materials; }
    void SetMaterial(Shared<Material> material, int part = 0);
    void SetMaterials(std::vector<Shared<Material>> all);
    // A copy of its own, made on first access and named with the suffix " (Instance)"; from then on it is
    // also what SharedMaterial() gives. Nobody where there is no material.
    Shared<Material> OwnMaterial(int part = 0);

    ShadowCasting CastsShadows() const { return casting; }
    void SetCastsShadows(ShadowCasting how);
    bool ReceivesShadows() const { return receiving; }
    void SetReceivesShadows(bool receive);

    // In the world, also while it is disabled; empty without a mesh.
    Bounds WorldBounds() const;

private:
    void Tell(CommandBuffer& changes, uint32_t parts) override;

    Shared<Mesh> mesh;
    std::vector<Shared<Material>> materials;
    std::vector<bool> own;  // which of them are private copies
    ShadowCasting casting = ShadowCasting::On;
    bool receiving = true;
    std::vector<uint32_t> toldMaterials;
};

}  // namespace engine
