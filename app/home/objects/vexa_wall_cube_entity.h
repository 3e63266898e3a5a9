// A box of the user's own size on a wall.
#pragma once

#include "app/home/objects/vexa_box.h"
#include "app/home/objects/wall_object_entity.h"

namespace app {

class VexaWallCubeEntity final : public WallObjectEntity, public VexaBox {
public:
    void SetWallAssetType(WallAssetTypes newWallAssetType) override;
    std::shared_ptr<Data> GetData(bool regenerate) override;
    std::shared_ptr<RenderGroupNode> GetRenderAssetData() const override {
        return MakeRenderNode(*m_meshRenderer);
    }
    void RelocateNode() override;  // a visible one is on its wall again, too
    void OnDestroyed() override;

private:
    friend struct GenerateWallCubeAction;
    void SetupEntity() override {}
};

// Makes one. Its back lies at the position, and it looks into the wall.
struct GenerateWallCubeAction {
    engine::Vector3 dimensions;  // width, height, depth in metres
    engine::Vector3 positionInWall;
    engine::Quaternion finalRotation;
    WallEntity& wallToBeAttached;
    std::shared_ptr<ObjectVexa> vexaData = nullptr;

    VexaWallCubeEntity& GenerateShape() const;
};

}  // namespace app
