// A room as everybody else sees it: walls, floors and objects reach theirs through this.
#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"

namespace app {

class Location;
class SceneNode;
class VertexEntity;
class WallEntity;

class ILocationBehaviour {
public:
    virtual ~ILocationBehaviour() = default;

    virtual Location& GetLocation() const = 0;
    virtual const std::vector<engine::Ref<WallEntity>>& GetWallList() const = 0;  // the room's own list
    // Divides the wall at the point; answers its moved end and the new wall behind it.
    virtual std::pair<engine::Ref<VertexEntity>, engine::Ref<WallEntity>> AddSuccessiveWallTo(
        WallEntity& currentWall, engine::Vector3 newPosition) = 0;
    // On each wall, with the face towards this room active, or with the same one of all.
    virtual void ExecuteActionOnWall(const std::function<void(WallEntity&)>& action) = 0;
    virtual void ExecuteActionOnSameFaceAsWall(const std::function<void(WallEntity&)>& action,
                                               bool isFrontface) = 0;

    virtual engine::Shared<engine::Material> GetFloorMaterial() const = 0;
    virtual engine::Shared<engine::Material> GetCeilingMaterial() const = 0;
    virtual void SetCeilingDependingOnWallHeight() = 0;
    virtual void BuildFloorMeshWithHoles(engine::Mesh& floor) = 0;
    virtual void BuildCeilingMeshWithHoles(engine::Mesh& interior, engine::Mesh& exterior,
                                           engine::Mesh& exteriorCollider, engine::Mesh& frame) = 0;

    // --- Nodes that come to stand in this room ---
    virtual void AddObject3dNode(const std::shared_ptr<SceneNode>& object) = 0;
    virtual void AddWallObject3dNode(const std::shared_ptr<SceneNode>& object) = 0;
    virtual void AddNestedLocationNode(const std::shared_ptr<SceneNode>& room) = 0;
};

}  // namespace app
