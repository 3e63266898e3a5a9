// The ball under the pencil of construction mode. It falls into place on a grid and on walls, and turns red
// over doors, windows and whatever else is on them.
#pragma once

#include <memory>
#include <optional>

#include "app/placement/snap_controller.h"
#include "engine/object/singleton.h"

namespace engine {
class SpriteRenderer;
}

namespace app {

class DynamicGizmoSizeAdjuster;

class VertexBall final : public engine::Singleton<VertexBall> {
public:
    VertexBall();
    ~VertexBall() override;

    void SetActiveVertexBall(bool isActive);
    void SetHome(FloorPlan outlines);  // whose walls it falls onto
    void UpdatePosition(engine::Vector3 pointer);
    engine::Vector3 GetVertexBallPosition() const { return Pose().Position(); }
    bool IsTouchingAnWallAsset() const { return isTouching; }

    void OnCreated() override;

private:
    bool IsOverObject(engine::Vector3 place) const;

    engine::Ref<engine::SpriteRenderer> vertexBallFill, vertexBallBorder;
    std::unique_ptr<DynamicGizmoSizeAdjuster> _dynamicGizmoSizeAdjuster;
    FloorPlan home;
    std::optional<SnapController> walls;
    bool isTouching = false;
};

}  // namespace app
