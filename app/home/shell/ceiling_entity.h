// A room's ceiling: the side that the room sees, the one seen from above, and the frame on top of its walls.
// Its room builds the shapes.
#pragma once

#include <array>

#include "app/home/entity.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"

namespace engine {
class MeshCollider;
class MeshRenderer;
}  // namespace engine

namespace app {

struct RenderGeometryNode;
struct RenderGroupNode;
struct RenderMaterial;

class CeilingEntity final : public Entity {
public:
    CeilingEntity();

    void CreateMesh();
    void CleanMeshes();

    void SetVisibility(bool visible) { visible ? ShowMe() : HideMe(); }
    bool GetVisibilityStatus() const;
    void ShowCeilingFrame();
    void HideCeilingFrame();
    void SwitchCeilingShadows(bool shadowsEnabled);

    void SetNewCeilingMaterial(const engine::Shared<engine::Material>& ceilingMaterial);
    void SetDefaultMaterial();
    void ReallocateMaterial();  // after the shape or the memory of materials has changed
    engine::Shared<engine::Material> GetMaterial() const;
    engine::Shared<engine::Material> GetFrameMaterial() const;

    // --- For renders: add to the room's node what is visible ---
    // The first two only while the ceiling shows. Just below the inner side a plane lights the room.
    void CreateInteriorCeilingRenderNode(RenderGroupNode& room) const;
    void CreateExteriorCeilingRenderNode(RenderGroupNode& room, const RenderGeometryNode& floor,
                                         float thicknessHalf) const;
    void CreateFrameCeilingRenderNode(RenderGroupNode& room) const;
    std::shared_ptr<RenderMaterial> GetRenderMaterial() const;

    std::shared_ptr<Data> GetData(bool regenerate) override;
    void SetData(const std::shared_ptr<Data>& data) override;
    engine::Bounds GetBounds() override { return {}; }
    void HideMe() override;
    void ShowMe() override;
    void OnDestroyNodeEntity() override;
    void OnStart() override { SetupEntity(); }

protected:
    void SetupEntity() override;

private:
    friend class CeilingEntityBuilder;
    void RequestMaterial();
    std::shared_ptr<RenderGeometryNode> RenderSurface(const std::string& id,
                                                      const engine::SceneObject& surface) const;
    std::array<engine::Ref<engine::MeshRenderer>, 3> Surfaces() const {
        return {CeilingMeshRenderer, CeilingExteriorMeshRenderer, CeilingFrameMeshRenderer};
    }

    engine::Ref<engine::MeshRenderer> CeilingMeshRenderer, CeilingExteriorMeshRenderer,
        CeilingFrameMeshRenderer;
    engine::Ref<engine::MeshCollider> _ceilingCollider, _ceilingExteriorCollider;
    engine::Shared<engine::Mesh> ExteriorCeilingColliderMesh;
    engine::Shared<engine::Material> _currentCeilingMaterial;
    std::shared_ptr<CeilingData> _ceilingData;
    std::string _ceilingObjectId;  // its name in renders
};

class CeilingEntityBuilder {
public:
    CeilingEntity& InstantiateFloorEntity();  // makes the ceiling
};

}  // namespace app
