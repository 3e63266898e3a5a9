// A corner of a room, where walls meet. In the plan it is a circle that can be picked.
#pragma once

#include "app/home/entity.h"

namespace engine {
class Collider;
class SpriteRenderer;
}  // namespace engine

namespace app {

class DynamicGizmoSizeAdjuster;
class WallEntity;

class VertexEntity final : public Entity {
public:
    VertexEntity();
    VertexEntity(const VertexEntity& original);
    ~VertexEntity() override;

    engine::Vector3 GetPosition() const { return Pose().Position(); }
    void MoveVertex(engine::Vector3 newPosition);
    // Also the end of the wall's line in the plan.
    void MoveVertexAndWall(engine::Vector3 newPosition, WallEntity& wall);

    // --- The walls that end here ---
    void AddAttachedWall(WallEntity& wall);  // once
    void RemoveAttachedWall(const WallEntity& wall);
    std::vector<engine::Ref<WallEntity>> GetAttachedWalls() const;  // the active ones
    void ForgetAttachedWalls() { m_attachedWalls.clear(); }         // they will take the corner anew
    void TestDestroy();                                             // a corner goes with its last wall

    // Where the faces of its walls meet, on the side of their front faces and on the other.
    engine::Vector3 GetRoomInsideVertexPosition() const;
    engine::Vector3 GetRoomOutsideVertexPosition() const;
    bool HasFaces() const;  // none of its walls is too short for them

    // --- Picking in the plan ---
    void EnableTopSprite();
    void DisableTopSprite();

    std::shared_ptr<Data> GetData(bool regenerate) override;  // a new record each time
    void SetData(const std::shared_ptr<Data>& data) override;
    engine::Bounds GetBounds() override { return originalBounds; }
    void HideMe() override;
    void ShowMe() override;
    void ShowNoMerge() override;
    void RelocateNode() override;
    void OnDestroyNodeEntity() override;

    void OnCreated() override;
    void OnEnabled() override;
    void OnStart() override;

    // --- Set by the template ---
    engine::Ref<engine::SpriteRenderer> circleSprite, borderSprite;
    float m_minScale = 0.35f, m_maxScale = 1.8f, m_scaleVelocity = 1;  // how it follows the plan's zoom

protected:
    void SetupEntity() override;

private:
    engine::Vector3 MovedByWalls(bool towardsFrontFaces) const;

    engine::Ref<engine::Collider> m_topCollider;
    std::vector<engine::Ref<WallEntity>> m_attachedWalls;
    engine::Bounds originalBounds;
    std::unique_ptr<DynamicGizmoSizeAdjuster> m_dynamicGizmoSizeAdjuster;
};

class VertexEntityBuilder {
public:
    VertexEntity& InstantiateVertexEntity(engine::Vector3 position);
};

}  // namespace app
