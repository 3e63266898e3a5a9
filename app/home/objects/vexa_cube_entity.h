// A box of the user's own size on a floor or at a ceiling.
#pragma once

#include "app/home/objects/object_entity.h"
#include "app/home/objects/vexa_box.h"

namespace app {

class VexaCubeEntity final : public ObjectEntity, public VexaBox {
public:
    std::shared_ptr<Data> GetData(bool regenerate) override;
    bool HangsFromCeiling() const override;
    std::shared_ptr<RenderGroupNode> GetRenderAssetData() const override {
        return MakeRenderNode(*m_meshRenderer);
    }

private:
    friend struct GenerateCubeAction;
    void SetupEntity() override {}
};

// Makes one:
//     GenerateCubeAction{.dimensions = {1, 0.5f, 0.5f}, .startPosition = point}.GenerateShape();
struct GenerateCubeAction {
    engine::Vector3 dimensions;  // width, height, depth in metres
    engine::Vector3 startPosition;
    std::shared_ptr<ObjectVexa> vexaData = nullptr;
    bool isCeilingCube = false;  // it hangs from the ceiling, whatever the height of its position

    VexaCubeEntity& GenerateShape() const;
};

}  // namespace app
