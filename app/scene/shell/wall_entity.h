// A straight wall between two corners. Its front face looks to the right of the way from start to end, seen
// from above: into the room whose outline it belongs to.
#pragma once

#include <array>
#include <functional>

#include "app/scene/entity.h"
#include "app/scene/shell/resizable_wall.h"
#include "engine/graphics/material.h"

namespace engine {
class BoxCollider;
class Collider;
class LineRenderer;
class MeshCollider;
class MeshRenderer;
}  // namespace engine

namespace app {

class Location;
class MoldingEntity;
struct RenderGroupNode;
class SceneWallNode;
class VertexEntity;
class WallAssets;
class WallBuilder;
class WallMaterials;
class WallMeasuresAndLineRenderer;
class WallMoldings;

// What the wall's template consists of.
struct WallParts {
    engine::Ref<engine::SceneObject> m_frontFace, m_backFace, m_frameFaces;
    engine::Ref<engine::MeshRenderer> m_frontRenderer, m_backRenderer, m_frameRenderer;
    engine::Ref<engine::MeshCollider> m_frontMeshCollider, m_backMeshCollider, m_frameMeshCollider;
    engine::Ref<engine::SceneObject> m_wallColliderObject;  // a box in the wall's middle
    engine::Ref<engine::BoxCollider> m_wallCollider;
    engine::Ref<engine::LineRenderer> m_lineRenderer;  // the wall in the plan
    engine::Ref<engine::SceneObject> m_wallLenght;     // its length, written beside it
};

class WallEntity : public Entity, public IResizableWall, public WallParts {
public:
    static constexpr float FURNITURE_SCALE = 0.001f;            // metres in a millimetre
    static constexpr float ROOM_INTERSECTION_FLOOR_HEIGH = -1;  // how far down a room's floor is looked for

    explicit WallEntity(WallParts parts);
    WallEntity(const WallEntity& original);
    ~WallEntity() override;
    void Initialise();  // once, by its builder

    // --- Measures, in metres ---
    float height = 0;
    float width = 0, halfWidth = 0;  // the thickness
    float wallLenght = 0;            // between the faces of the neighbours, as the plan shows it
    engine::Bounds originalBounds;   // of the last build
    // In the middle of the front and of the back face, at the wall's height.
    std::array<engine::Vector3, 2> facesCenterPoints;
    void SetWallLenght(bool applyHalfWidthInDistance);

    // --- Corners ---
    engine::Ref<VertexEntity> m_startVertex, m_endVertex;  // there is no end while the wall is being drawn
    engine::Ref<WallEntity> adjacentWall;                  // the next one of the room's outline
    void SetStartVertex(VertexEntity& vertex);
    void SetEndVertex(VertexEntity& vertex);
    bool IsWallCompleted() const { return bool(m_endVertex); }
    bool IsVertexBelongToWall(const VertexEntity& vertex) const;
    VertexEntity* GetOppositeVertex(const VertexEntity& vertex) const;  // null while there is no end
    // The one at the same place, else the end.
    engine::Ref<VertexEntity> GetCoincidentVertex(const VertexEntity& vertex) const;
    // For drags: which of its corners is being dragged.
    void GetSelectedVertexCorrespondency(const VertexEntity* vertex);
    bool GetStartSelectedVertexStatus() const { return clickStartVertex; }
    bool GetEndSelectedVertexStatus() const { return clickEndVertex; }
    // Adds the next wall of the outline, towards the point; answers the corner between them and the new wall.
    std::pair<engine::Ref<VertexEntity>, engine::Ref<WallEntity>> SetSuccesiveWall(
        WallEntity& currentWall, engine::Vector3 newPosition);

    // --- Directions ---
    engine::Vector3 GetWallDirection() const;               // from start to end; zero without both
    engine::Vector3 GetWallNormal() const;                  // towards the back face
    engine::Vector3 GetWallNormal(bool isFrontFace) const;  // towards that face
    engine::Quaternion GetWallRotation() const;             // turns forward onto the wall's direction
    engine::Vector3 GetFaceNormal(bool isFrontFace) const;  // of the mesh
    // The ends of its length without the neighbours' thickness.
    engine::Vector3 GetStartVertexPositionRoomWallDirection() const;
    engine::Vector3 GetEndVertexPositionRoomWallDirection() const;

    // --- Faces and the rooms they look at ---
    int activeFace = -1;  // that the user works on: 0 front, 1 back, -1 none
    void SetActiveFace(const engine::SceneObject& picked);
    void SetFrontFaceActive() { activeFace = 0; }
    void SetBackFaceActive() { activeFace = 1; }
    bool IsFrontFaceActive() const { return activeFace == 0; }
    bool IsBackFaceActive() const { return activeFace == 1; }
    // True when only the front face looks at a room, and that is the wall's own.
    bool SetActiveFaceByRoom(bool change);
    void SetExteriorActiveFaceByRoom();
    bool isFrontFaceEnable() const { return m_frontFace->IsActive(); }
    bool isBackFaceEnable() const { return m_backFace->IsActive(); }
    bool CheckFrontFaceActive();  // shown
    bool CheckBackFaceActive();   // shown, in a room inside another
    // Found by their floors below the face; null when there is none.
    engine::Ref<ILocationBehaviour> GetFrontFaceRoom() const { return GetRoomAdjacent(true); }
    engine::Ref<ILocationBehaviour> GetBackFaceRoom() const { return GetRoomAdjacent(false); }
    engine::Ref<ILocationBehaviour> GetRoomAdjacent(bool isFrontFace) const;
    bool HasRoom() const { return bool(activeLocation); }  // as the last look at a face found
    void ActionOfActiveRoom(const std::function<void(WallEntity&)>& action);
    void ActionOfSameFacesOfActiveRoom(const std::function<void(WallEntity&)>& action);
    // Faces in one plane would flicker: those of walls in line are kept a hair's breadth apart.
    static engine::Vector3 HairsBreadth(engine::Vector3 direction);  // another one each time
    void SeparateFaces();
    void SeparateFace(engine::SceneObject& face, engine::Vector3 direction);

    // --- Visibility ---
    bool isHide = false;               // by the user
    bool m_isWallTransparent = false;  // for the camera
    bool GetIsHideWall();              // also shows or hides the plan line accordingly
    void SetHideWall();
    void SetShowWall();
    void ShowWall();  // unless the user has hidden it
    void ShowWallForce();
    void HideWall();  // whatever the user wants; `isHide` stays
    void SetColliderEnabled(bool status);

    // --- Shape ---
    void Build();
    void ReBuildWall() { Build(); }
    void RebuildWallHeight(float newHeight, WallType wallType) override;
    void SetCeilingByHeight() override;
    void ChangeLineRendererColorByWallType(engine::Color newColor) override;
    // Adds the rooms that the wall runs into, each once. Walls at its own corners don't count.
    void SetLocationCollisions(std::vector<engine::Ref<Location>>& locationCollisions);

    // --- Materials and mouldings ---
    void SetNewFrontMaterial(const engine::Shared<engine::Material>& material);
    void SetNewBackMaterial(const engine::Shared<engine::Material>& material);
    void SetNewFrameMaterial(const engine::Shared<engine::Material>& material);
    void ReallocateMaterial();  // asks again for materials that have not arrived
    engine::Shared<engine::Material> GetCeilingMaterial() const;
    engine::MeshRenderer* GetRenderer() const;  // of the active face; null for none
    std::array<engine::MeshRenderer*, 3> GetRenderers() const;
    void GenerateMoldingsAndMaterials();
    void UpdateWallMoldings();

    // --- Companions ---
    WallAssets& GetWallAssets() const { return *_wallAssets; }
    WallMoldings* GetWallMoldings() const { return _wallMoldings.get(); }  // null before it has its record
    WallMaterials& GetWallMaterials() const { return *_wallMaterials; }
    WallMeasuresAndLineRenderer& GetWallMeasuresAndLineRenderer() const {
        return *_wallMeasuresAndLineRenderer;
    }

    // --- Record and render ---
    std::shared_ptr<Data> GetData(bool regenerate) override;  // regenerate: without the objects on it
    // The same for a copy of the wall, without corners. The wall keeps its own record.
    std::shared_ptr<WallData> GetDataButNowChangeDataInWall(bool regenerate);
    void SetData(const std::shared_ptr<Data>& data) override;
    const std::shared_ptr<WallData>& GetWallData() const { return _wallData; }
    std::shared_ptr<RenderGroupNode> GetRenderWallData();

    // --- In the scene tree ---
    void SetGroupNode(const std::shared_ptr<SceneWallNode>& node);
    void CreateBaseboardNode(MoldingEntity& baseboard);
    void CreateCeilingNode(MoldingEntity& ceilingCornice);

    engine::Bounds GetBounds() override { return originalBounds; }
    void HideMe() override;
    void ShowMe() override;
    void ShowNoMerge() override;
    void RelocateNode() override;
    void OnDestroyNodeEntity() override;
    void OnDestroyed() override;

protected:
    void SetupEntity() override;

private:
    engine::SceneObject& Face(bool isFrontFace) const { return isFrontFace ? *m_frontFace : *m_backFace; }
    void SeparateFrom(WallEntity& other, bool isFrontFace, engine::Vector3 direction);
    void SwitchMesh(bool isVisible);
    enum Surface { FRONT, BACK, FRAME };
    void SetMaterial(Surface surface, std::shared_ptr<MaterialData>& record,
                     const engine::Shared<engine::Material>& material);
    void LoadMaterials();
    std::shared_ptr<WallData> CollectData(bool regenerate);
    void SetWallObjectsData(WallData& data);
    void CreateMoldingNode(MoldingEntity& molding, SceneNodeType type);

    engine::Ref<ILocationBehaviour> activeLocation;
    bool clickStartVertex = false, clickEndVertex = false;
    std::shared_ptr<WallData> _wallData;
    std::array<bool, 3> hasMaterial{};  // of its own, on each surface
    std::shared_ptr<SceneWallNode> _wallNode;
    std::vector<engine::Ref<Entity>> hiddenWithMe;  // objects that come back with the wall

    std::unique_ptr<WallBuilder> _wallBuilder;
    std::unique_ptr<WallAssets> _wallAssets;
    std::unique_ptr<WallMoldings> _wallMoldings;
    std::unique_ptr<WallMaterials> _wallMaterials;
    std::unique_ptr<WallMeasuresAndLineRenderer> _wallMeasuresAndLineRenderer;
};

}  // namespace app
