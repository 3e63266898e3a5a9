// What a room answers and does for everybody else.
#pragma once

#include "app/rooms/location.h"
#include "app/rooms/location_behaviour.h"

namespace app {

// Answers questions about one room and carries out changes to it for callers that know only
// ILocationBehaviour. It holds no walls or vertices itself: corners and walls are read from the
// room's LocationGraph at the moment of the call, mesh rebuilding and hiding go to the Location,
// and new objects are hung on the Location's scene node. The bounds are the one value kept here.
class LocationInteractionBehaviour : public engine::Component, public ILocationBehaviour {
public:
    // Only binds the reference. The graph is first fetched by a later call, so it needn't be ready
    // at this point.
    explicit LocationInteractionBehaviour(Location& location) : _location(location) {}

    // Const covers this component alone: the returned room can be changed by the caller.
    Location& GetLocation() const override { return _location; }
    const std::string& Name() const override { return Owner().name; }
    const std::shared_ptr<SceneNode>& GetEntityNode() const override { return _location.GetEntityNode(); }

    // This is the graph's own list, not a copy. Adding or removing walls while looping over it
    // would invalidate the loop, so copy it first in such a case.
    const std::vector<engine::Ref<WallEntity>>& GetWallList() const override { return Graph().WallList; }
    // The vector belongs to the caller and doesn't follow later changes to the graph; ask again
    // after an edit.
    std::vector<engine::Ref<VertexEntity>> GetVerticesInSequence() const override {
        return Graph().GetVertexInSequence();
    }
    std::vector<engine::Vector3> GetVerticesPositionInSequence() const override {
        return Graph().GetVerticesPositionInSequence();
    }
    // Signed, so that arithmetic on it works for an empty room: count - 1 gives -1 there, where
    // the unsigned size would wrap round to a huge number.
    int GetVerticesCount() const override { return static_cast<int>(Graph().RoomVertexList.size()); }
    engine::Vector3 GetLocationCenter() const override;
    WallEntity* GetFollowingWall(const VertexEntity& joinVertex,
                                 const WallEntity& currentWall) const override;
    bool CheckPositionInOutsideRoomBounds(engine::Vector3 px) const override;
    std::vector<std::shared_ptr<WallData>> GetWallData() override;

    std::pair<engine::Ref<VertexEntity>, engine::Ref<WallEntity>> AddSuccessiveWallTo(
        WallEntity& currentWall, engine::Vector3 newPosition) override;
    engine::Ref<WallEntity> RemoveVertex(VertexEntity& vertex) override;
    void JoinLocationLinearWalls(WallEntity* pivotWall) override;
    void RecalculateAttachedWallObjects(
        WallEntity& wall, const std::vector<engine::Ref<WallEntity>>& possibleNewWalls) override;
    void SeparateFacesWhenDivide() override;
    LeftEntities ChangeLocationState(const LocationState& state) override;
    LeftEntities RollbackLocationState(const LocationState& baseState, bool cleanVertexList) override;

    void ExecuteActionOnWall(const std::function<void(WallEntity&)>& action) override;
    void ExecuteActionOnSameFaceAsWall(const std::function<void(WallEntity&)>& action,
                                       bool isFrontface) override;
    bool IsVisibleAllWalls() const override;
    bool HasWallDefaultMaterial(const WallEntity& selectedWall,
                                const engine::Shared<engine::Material>& defaultWallMaterial) override;
    void GenerateWallMoldingsAndMaterials() override;
    void UpdateWallMoldings() override;
    void ReallocateMaterials() override;

    engine::Shared<engine::Material> GetFloorMaterial() const override;
    engine::Shared<engine::Material> GetCeilingMaterial() const override;
    void SetFloorMaterial(const engine::Shared<engine::Material>& material) override;
    LocationType GetLocationType() const override { return _location.GetLocationType(); }
    bool CheckLocationType() const override;
    void SetCeilingDependingOnWallHeight() override;
    void SetCeilingCorniceDependingOnCeilingVisibility(bool ceilingVisibility) override;
    void BuildFloorMeshWithHoles(engine::Mesh& floor) override;
    void BuildCeilingMeshWithHoles(engine::Mesh& interior, engine::Mesh& exterior,
                                   engine::Mesh& exteriorCollider, engine::Mesh& frame) override;
    // Hands out a copy of the stored value without measuring the room again.
    engine::Bounds OriginalBounds() const override { return originalBounds; }
    void SetReflections() override;

    void ReBuildLocationMesh() override { _location.ReBuildLocationMesh(); }
    void ReBuild() override;
    void HideLocation() override { _location.HideRoom(); }

    engine::SceneLabel& RoomAreaText() const override;
    void ShowMeasurements() override;
    void HideMeasurements() override;
    void RecalculateWallUI() override;

    std::vector<engine::Ref<ObjectEntity>> GetAllFloorObjects() const override;
    std::vector<engine::Ref<ObjectEntity>> GetAllWallObjects() const override;
    // The scene node is dereferenced unchecked, so the Location must have one before an object, a
    // wall object or a nested room is added.
    void AddObject3dNode(const std::shared_ptr<SceneNode>& object) override {
        _location._sceneLocationNode->AddObjectNodeToFloor(object);
    }
    void AddWallObject3dNode(const std::shared_ptr<SceneNode>& object) override {
        _location._sceneLocationNode->AddObjectNodeToWall(object);
    }
    // `room` is the inner room's node; the room of this component is the outer one.
    void AddNestedLocationNode(const std::shared_ptr<SceneNode>& room) override {
        _location._sceneLocationNode->AddNestedLocation(room);
    }

private:
    // Fetched through the Location on each call instead of being kept, so no stale reference
    // remains if the Location gets another graph. It is const but returns a changeable graph,
    // which the const queries above may call freely.
    LocationGraph& Graph() const { return _location.GetLocationGraph(); }
    void RebuildAfterStateChange();

    Location& _location;  // on the same object
    // Not set by the constructor; until it is written it holds whatever a default Bounds holds.
    engine::Bounds originalBounds;
};

}  // namespace app
