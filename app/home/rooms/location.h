// A room: its outline of walls, its floor and its ceiling. It builds itself wall by wall; what others do with
// a finished room goes through ILocationBehaviour.
#pragma once

#include "app/home/entity.h"
#include "app/home/rooms/location_graph.h"
#include "app/home/rooms/location_type.h"
#include "app/home/tree/scene_location_node.h"
#include "engine/graphics/material.h"

namespace app {

class CeilingEntity;
class FloorEntity;
class PlanSign;
struct RenderGroupNode;

class Location final : public Entity {
public:
    static constexpr float ThicknessHalf = 0.05f;  // of the walls

    Location() = default;
    Location(const Location& original);

    std::shared_ptr<SceneLocationNode> _sceneLocationNode;  // made with the room and never replaced
    bool isNestedLocation = false;                          // it lies inside another room
    float Height = 0;  // the walls' build height when the room was made: where its ceiling is
    float Area = 0;    // in square metres, between the walls

    LocationGraph& GetLocationGraph() { return _locationGraph; }
    const LocationGraph& GetLocationGraph() const { return _locationGraph; }

    // --- Building, in this order: a first wall, more, the last one, floor, ceiling, the rest ---
    VertexEntity& CreateVertex(engine::Vector3 position);
    WallEntity& CreateWall(const std::shared_ptr<WallData>& wallData);
    WallEntity& CreateWall(VertexEntity& startVertex, VertexEntity& endVertex,
                           const std::shared_ptr<WallData>& wallData);
    void ConcatWall(const std::shared_ptr<WallData>& wallData);    // from the last wall's end
    void EncloseWalls(const std::shared_ptr<WallData>& wallData);  // back to the first wall's start
    void CreateFloor(const std::shared_ptr<FloorData>& floorData);
    void CreateCeiling(const std::shared_ptr<CeilingData>& ceilingData);
    void Decorate(std::vector<std::shared_ptr<Object3dData>> objects);  // over the next frames, ten in each
    void Decorate(const std::vector<std::shared_ptr<LightObject3dData>>& lamps);
    void Decorate(const std::vector<std::shared_ptr<ObjectVexaData>>& boxes);
    void CompleteRoom();

    // --- The room around it ---
    Location* GetContainer() const;              // null for a room of its own
    bool IsInside(const Location& other) const;  // however deep
    // Finds the room on whose floor it stands, goes into it and cuts a hole there.
    void CheckIsLocationIsContainedByOther();
    void RebuildParentNode();         // closes the hole, before the room leaves
    void RebuildHolesInParentNode();  // cuts it as the room is now
    std::vector<std::vector<engine::Vector3>> GetFloorHoles() const;  // of the rooms inside this one
    // Every room around it, from the inside out and with itself first, then every room inside it.
    std::vector<engine::Ref<Location>> GetParentAndNestedLocations();

    // --- Floor and ceiling ---
    FloorEntity& GetFloor() const;
    CeilingEntity* GetCeiling() const;  // null before it is made
    engine::Bounds GetFloorColliderBounds() const;
    void SetRoomArea(float newArea);  // shows it in the plan
    // A room inside another that has a ceiling shows none of its own.
    void EnableCeiling(bool enable);
    LocationType GetLocationType() const;
    void ReBuildLocationMesh();

    // --- Visibility ---
    void HideRoom();
    void ShowRoom();
    void ShowLocationAreaText();
    void HideLocationAreaText();

    std::shared_ptr<RenderGroupNode> GetRenderLocation(bool withCeiling) const;  // if it has one

    std::shared_ptr<Data> GetData(bool regenerate) override;  // always a new record, without the rooms inside
    void SetData(const std::shared_ptr<Data>&) override {}    // rooms are built by LocationDataBuilder
    engine::Bounds GetBounds() override;
    void HideMe() override { HideRoom(); }
    void ShowMe() override { ShowRoom(); }
    void RelocateNode() override;
    void DestroyMe() override;
    void OnDestroyNodeEntity() override;
    void OnCreated() override;
    void OnDestroyed() override;

    // --- Set by the template ---
    engine::Ref<PlanSign> m_RoomArea;
    engine::Ref<engine::SceneObject> m_ReflectionProbe;

protected:
    void SetupEntity() override;

private:
    std::vector<Location*> DetectLocationsContainer(engine::Vector3 point) const;
    Location* GetLocationContainer() const;
    std::vector<engine::Vector3> GetHoleOutline() const;

    LocationGraph _locationGraph;
    engine::Ref<FloorEntity> _floor;
    engine::Ref<CeilingEntity> _ceiling;
    LocationType _locationType = LocationType::Interior;
    bool cutsHole = false;  // into the floor around it
};

}  // namespace app
