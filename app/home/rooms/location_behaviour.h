// A room as everybody else sees it: walls, floors, objects and edits reach theirs through this.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "app/home/rooms/location_type.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"
#include "engine/object/component.h"
#include "engine/object/scene_object.h"

namespace engine {}

namespace app {

class Location;
class LocationGraph;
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
class ILocationBehaviour : public engine::Component {
public:
    explicit ILocationBehaviour(Location& location) : _location(location) {}

    Location& GetLocation() const { return _location; }
    const std::string& Name() const { return Owner().name; }
    const std::shared_ptr<SceneNode>& GetEntityNode() const;

    // --- The outline ---
    // Copy it to change the room.
    const std::vector<engine::Ref<WallEntity>>& GetWallList() const;
    std::vector<engine::Ref<VertexEntity>> GetVerticesInSequence() const;
    std::vector<engine::Vector3> GetVerticesPositionInSequence() const;
    int GetVerticesCount() const;
    engine::Vector3 GetLocationCenter() const;  // the mean of the corners
    WallEntity* GetFollowingWall(const VertexEntity& joinVertex, const WallEntity& currentWall) const;
    bool CheckPositionInOutsideRoomBounds(engine::Vector3 px) const;  // walls count as inside
    std::vector<std::shared_ptr<WallData>> GetWallData();             // in sequence

    // --- Edits of the outline ---
    // Divides the wall at the point; answers its moved end and the new wall behind it.
    std::pair<engine::Ref<VertexEntity>, engine::Ref<WallEntity>> AddSuccessiveWallTo(
        WallEntity& currentWall, engine::Vector3 newPosition);
    // Makes one wall of the two at the corner. Answers the one that has left the room, which is still shown;
    // null when nothing has changed.
    engine::Ref<WallEntity> RemoveVertex(VertexEntity& vertex);
    void RecalculateAttachedWallObjects(WallEntity& wall,
                                        const std::vector<engine::Ref<WallEntity>>& possibleNewWalls);
    void SeparateFacesWhenDivide();
    // Back to an earlier state. The first only changes how things hang together; the second also shows what
    // comes back and parks what leaves.
    LeftEntities ChangeLocationState(const LocationState& state);
    LeftEntities RollbackLocationState(const LocationState& baseState, bool cleanVertexList);

    // --- All walls ---
    // With the face towards this room active, or with the same one of all.
    void ExecuteActionOnWall(const std::function<void(WallEntity&)>& action);
    void ExecuteActionOnSameFaceAsWall(const std::function<void(WallEntity&)>& action, bool isFrontface);
    bool HasHiddenWall() const;
    bool HasWallDefaultMaterial(const WallEntity& selectedWall,
                                const engine::Shared<engine::Material>& defaultWallMaterial);
    void GenerateWallMoldingsAndMaterials();
    void UpdateWallMoldings();
    void ReallocateMaterials();

    // --- Floor and ceiling ---
    engine::Shared<engine::Material> GetFloorMaterial() const;
    engine::Shared<engine::Material> GetCeilingMaterial() const;
    void SetFloorMaterial(const engine::Shared<engine::Material>& material);  // and baseboards
    LocationType GetLocationType() const;
    bool CheckLocationType() const;          // true when low walls keep the room open to the sky
    void SetCeilingDependingOnWallHeight();  // and the cornices below it
    void BuildFloorMeshWithHoles(engine::Mesh& floor);
    void BuildCeilingMeshWithHoles(engine::Mesh& interior, engine::Mesh& exterior,
                                   engine::Mesh& exteriorCollider, engine::Mesh& frame);
    engine::Bounds OriginalBounds() const { return originalBounds; }  // of the floor before its last change
    void SetReflections();

    // --- Visibility and shape as a whole ---
    void ReBuildLocationMesh();  // floor and ceiling
    void ReBuild();              // also the hole in the room around it; and shows the room
    void HideLocation();

    // --- In the plan ---
    void ShowMeasurements();
    void HideMeasurements();
    void RecalculateWallUI();

    // --- What stands in it ---
    std::vector<engine::Ref<ObjectEntity>> GetAllFloorObjects() const;
    std::vector<engine::Ref<ObjectEntity>> GetAllWallObjects() const;
    void AddObject3dNode(const std::shared_ptr<SceneNode>& object);
    void AddWallObject3dNode(const std::shared_ptr<SceneNode>& object);
    void AddNestedLocationNode(const std::shared_ptr<SceneNode>& room);

private:
    LocationGraph& Graph() const;
    void RebuildAfterStateChange();

    Location& _location;  // on the same object
    engine::Bounds originalBounds;
};
using LocationInteractionBehaviour = ILocationBehaviour;

}  // namespace app
