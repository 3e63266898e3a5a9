// A room as everybody else sees it: walls, floors, objects and edits reach theirs through this.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "app/rooms/location_type.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"

namespace engine {
class SceneLabel;
}

namespace app {

class Location;
class LocationState;
class ObjectEntity;
class SceneNode;
class VertexEntity;
class WallEntity;
struct WallData;

// What has left a room when it was put back into an earlier state.
using LeftEntities = std::pair<std::vector<engine::Ref<WallEntity>>, std::vector<engine::Ref<VertexEntity>>>;

// "In sequence" means: along the outline, from the room's first wall on. Other lists have the order in which
// things were added.
class ILocationBehaviour {
public:
    virtual ~ILocationBehaviour() = default;

    virtual Location& GetLocation() const = 0;
    virtual const std::string& Name() const = 0;
    virtual const std::shared_ptr<SceneNode>& GetEntityNode() const = 0;

    // --- The outline ---
    // Copy it to change the room.
    virtual const std::vector<engine::Ref<WallEntity>>& GetWallList() const = 0;
    virtual std::vector<engine::Ref<VertexEntity>> GetVerticesInSequence() const = 0;
    virtual std::vector<engine::Vector3> GetVerticesPositionInSequence() const = 0;
    virtual int GetVerticesCount() const = 0;
    virtual engine::Vector3 GetLocationCenter() const = 0;  // the mean of the corners
    virtual WallEntity* GetFollowingWall(const VertexEntity& joinVertex,
                                         const WallEntity& currentWall) const = 0;
    virtual bool CheckPositionInOutsideRoomBounds(engine::Vector3 px) const = 0;  // walls count as inside
    virtual std::vector<std::shared_ptr<WallData>> GetWallData() = 0;             // in sequence

    // --- Edits of the outline ---
    // Divides the wall at the point; answers its moved end and the new wall behind it.
    virtual std::pair<engine::Ref<VertexEntity>, engine::Ref<WallEntity>> AddSuccessiveWallTo(
        WallEntity& currentWall, engine::Vector3 newPosition) = 0;
    // Makes one wall of the two at the corner. Answers the one that has left the room, which is still shown;
    // null when nothing has changed.
    virtual engine::Ref<WallEntity> RemoveVertex(VertexEntity& vertex) = 0;
    // Removes the corners between walls in line, but none of the pivot wall, if there is one.
    virtual void JoinLocationLinearWalls(WallEntity* pivotWall) = 0;
    virtual void RecalculateAttachedWallObjects(
        WallEntity& wall, const std::vector<engine::Ref<WallEntity>>& possibleNewWalls) = 0;
    virtual void SeparateFacesWhenDivide() = 0;
    // Back to an earlier state. The first only changes how things hang together; the second also shows what
    // comes back and parks what leaves.
    virtual LeftEntities ChangeLocationState(const LocationState& state) = 0;
    virtual LeftEntities RollbackLocationState(const LocationState& baseState, bool cleanVertexList) = 0;

    // --- All walls ---
    // With the face towards this room active, or with the same one of all.
    virtual void ExecuteActionOnWall(const std::function<void(WallEntity&)>& action) = 0;
    virtual void ExecuteActionOnSameFaceAsWall(const std::function<void(WallEntity&)>& action,
                                               bool isFrontface) = 0;
    virtual bool IsVisibleAllWalls() const = 0;  // true when one is hidden
    virtual bool HasWallDefaultMaterial(const WallEntity& selectedWall,
                                        const engine::Shared<engine::Material>& defaultWallMaterial) = 0;
    virtual void GenerateWallMoldingsAndMaterials() = 0;
    virtual void UpdateWallMoldings() = 0;
    virtual void ReallocateMaterials() = 0;

    // --- Floor and ceiling ---
    virtual engine::Shared<engine::Material> GetFloorMaterial() const = 0;
    virtual engine::Shared<engine::Material> GetCeilingMaterial() const = 0;
    virtual void SetFloorMaterial(const engine::Shared<engine::Material>& material) = 0;  // and baseboards
    virtual LocationType GetLocationType() const = 0;
    virtual bool CheckLocationType() const = 0;  // true when low walls keep the room open to the sky
    virtual void SetCeilingDependingOnWallHeight() = 0;
    virtual void SetCeilingCorniceDependingOnCeilingVisibility(bool ceilingVisibility) = 0;
    virtual void BuildFloorMeshWithHoles(engine::Mesh& floor) = 0;
    virtual void BuildCeilingMeshWithHoles(engine::Mesh& interior, engine::Mesh& exterior,
                                           engine::Mesh& exteriorCollider, engine::Mesh& frame) = 0;
    virtual engine::Bounds OriginalBounds() const = 0;  // of the floor before its last change
    virtual void SetReflections() = 0;

    // --- Visibility and shape as a whole ---
    virtual void ReBuildLocationMesh() = 0;  // floor and ceiling
    virtual void ReBuild() = 0;              // also the hole in the room around it; and shows the room
    virtual void HideLocation() = 0;

    // --- In the plan ---
    virtual engine::SceneLabel& RoomAreaText() const = 0;
    virtual void ShowMeasurements() = 0;
    virtual void HideMeasurements() = 0;
    virtual void RecalculateWallUI() = 0;

    // --- What stands in it ---
    virtual std::vector<engine::Ref<ObjectEntity>> GetAllFloorObjects() const = 0;
    virtual std::vector<engine::Ref<ObjectEntity>> GetAllWallObjects() const = 0;
    virtual void AddObject3dNode(const std::shared_ptr<SceneNode>& object) = 0;
    virtual void AddWallObject3dNode(const std::shared_ptr<SceneNode>& object) = 0;
    virtual void AddNestedLocationNode(const std::shared_ptr<SceneNode>& room) = 0;
};

}  // namespace app
