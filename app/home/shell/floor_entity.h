// A room's floor: what objects stand on, and how the room below a point is found. Its room builds the shape.
#pragma once

#include "app/core/latest_request.h"
#include "app/home/entity.h"
#include "engine/graphics/material.h"

namespace engine {
class MeshCollider;
class MeshRenderer;
}  // namespace engine

namespace app {

struct MaterialData;
struct RenderGeometryNode;
struct RenderMaterial;

class FloorEntity final : public Entity {
public:
    FloorEntity();

    // The uppermost floor straight below a point, hidden ones too; null: there is none so near.
    static FloorEntity* Below(engine::Vector3 point, float reach = engine::INFINITE);

    void CreateMesh();
    void CleanMeshes();
    void HideFloorCollider(bool status);  // true switches it on

    void SetNewFloorMaterial(const engine::Shared<engine::Material>& floorMaterial);
    void SetDefaultMaterial();
    void ReallocateMaterial();  // after the shape or the memory of materials has changed
    engine::Shared<engine::Material> GetMaterial() const;
    std::shared_ptr<MaterialData> GetAwaited() const;  // the choice whose material hasn't come yet, if any
    void Await(const MaterialData& choice);

    void AddObject3dNode(const std::shared_ptr<SceneNode>& object);  // to its room
    std::shared_ptr<RenderGeometryNode> GetRenderData() const;
    std::shared_ptr<RenderMaterial> GetRenderMaterial() const;

    std::shared_ptr<Data> GetData(bool regenerate) override;
    void SetData(const std::shared_ptr<Data>& data) override;
    engine::Bounds GetBounds() override;  // empty before the first mesh
    void HideMe() override;               // it still answers rays
    void ShowMe() override;
    void OnDestroyNodeEntity() override;
    void OnCreated() override;
    void OnStart() override { SetupEntity(); }

protected:
    void SetupEntity() override;

private:
    void RequestMaterial();

    engine::Ref<engine::MeshRenderer> FloorMeshRenderer;
    engine::Ref<engine::MeshCollider> floorCollider;
    engine::Shared<engine::Material> currentFloorMaterial;
    LatestRequest materialRequest;
    std::shared_ptr<FloorData> _floorData;
};

class FloorEntityBuilder {
public:
    FloorEntity& InstantiateFloorEntity();
};

}  // namespace app
