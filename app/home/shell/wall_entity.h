// A straight wall between two corners. Its front face looks to the right of the way from start to end, seen
// from above: into the room whose outline it belongs to.
#pragma once

#include <array>

#include "app/home/entity.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/shell/resizable_wall.h"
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
struct MaterialData;
class MoldingEntity;
class PlanSign;
struct RenderGroupNode;
class SceneWallNode;
class VertexEntity;
class WallAssets;
class WallBuilder;
class WallFaces;
class WallMaterials;
class WallMeasuresAndLineRenderer;
class WallMoldings;
class WallVisibility;

// What the wall's template consists of.
struct WallParts {
    engine::Ref<engine::SceneObject> m_frontFace, m_backFace, m_frameFaces;
    engine::Ref<engine::MeshRenderer> m_frontRenderer, m_backRenderer, m_frameRenderer;
    engine::Ref<engine::MeshCollider> m_frontMeshCollider, m_backMeshCollider, m_frameMeshCollider;
    engine::Ref<engine::SceneObject> m_wallColliderObject;  // a box in the wall's middle
    engine::Ref<engine::BoxCollider> m_wallCollider;
    engine::Ref<engine::LineRenderer> m_lineRenderer;  // the wall in the plan
    engine::Ref<PlanSign> m_wallLenght;                // its length, written beside it
};

class WallEntity final : public Entity, public IResizableWall, public WallParts {
public:
    static constexpr float FURNITURE_SCALE = 0.001f;            // metres in a millimetre
    static constexpr float ROOM_INTERSECTION_FLOOR_HEIGH = -1;  // how far down a room's floor is looked for

    explicit WallEntity(WallParts parts);
    WallEntity(const WallEntity& original);
    ~WallEntity() override;
    void Initialise();  // once, by its builder

    // --- Measures, in metres ---
    float height = 0;
    bool ReachesCeiling() const { return height >= BuildMeasures::buildHeight; }  // or it is low
    float width = 0, halfWidth = 0;                                               // the thickness
    float wallLenght = 0;           // between the faces of the neighbours, as the plan shows it
    engine::Bounds originalBounds;  // of the last build
    // In the middle of the front and of the back face, at the wall's height.
    std::array<engine::Vector3, 2> facesCenterPoints;
    void SetWallLenght();  // also writes it into the plan
    void FollowCorners();  // its corners tell it when they move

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
    // The choice whose material hasn't come yet, if any.
    std::shared_ptr<MaterialData> GetAwaited(bool isFrontFace) const;
    void Await(bool isFrontFace, const MaterialData& choice);
    void SetSectionColor(engine::Color color);  // where it is cut through, unless that has a material
    void ReallocateMaterial();                  // asks again for materials that have not arrived
    std::array<engine::MeshRenderer*, 3> GetRenderers() const;  // front, back and frame
    void GenerateMoldingsAndMaterials();
    void UpdateWallMoldings();

    // --- Companions ---
    WallBuilder& GetWallBuilder() const { return *_wallBuilder; }
    WallFaces& GetWallFaces() const { return *_wallFaces; }
    WallVisibility& GetWallVisibility() const { return *_wallVisibility; }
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
    std::shared_ptr<RenderGroupNode> GetRenderWallData(bool withCornices) const;

    // --- In the scene tree ---
    void SetGroupNode(const std::shared_ptr<SceneWallNode>& node);
    void CreateMoldingNode(MoldingEntity& molding, SceneNodeType type);  // once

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
    engine::Vector3 GetEndPosition() const;
    enum Surface { FRONT, BACK, FRAME };
    void SetMaterial(Surface surface, std::shared_ptr<MaterialData>& record,
                     const engine::Shared<engine::Material>& material);
    void LoadMaterials();
    std::shared_ptr<WallData> CollectData(bool regenerate);
    void SetWallObjectsData(WallData& data);

    std::shared_ptr<WallData> _wallData;
    std::array<bool, 3> hasMaterial{};  // of its own, on each surface
    std::shared_ptr<SceneWallNode> _wallNode;
    std::vector<engine::Ref<Entity>> hiddenWithMe;  // objects that come back with the wall

    std::unique_ptr<WallBuilder> _wallBuilder;
    std::unique_ptr<WallFaces> _wallFaces;
    std::unique_ptr<WallVisibility> _wallVisibility;
    std::unique_ptr<WallAssets> _wallAssets;
    std::unique_ptr<WallMoldings> _wallMoldings;
    std::unique_ptr<WallMaterials> _wallMaterials;
    std::unique_ptr<WallMeasuresAndLineRenderer> _wallMeasuresAndLineRenderer;
};

}  // namespace app
