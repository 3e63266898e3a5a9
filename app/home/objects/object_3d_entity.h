// A product of the catalogue that stands on a floor or hangs from a ceiling.
#pragma once

#include "app/home/objects/object_entity.h"

namespace app {

class Object3dEntity final : public ObjectEntity {
public:
    std::shared_ptr<Data> GetData(bool regenerate) override;  // a new record each time, with the same id
    std::string GetId() const override;
    std::shared_ptr<RenderGroupNode> GetRenderAssetData() const override;

    // These also tell the cart.
    void HideMe() override;
    void ShowMe() override;
    void OnDestroyed() override { AssetDeleted(); }

private:
    friend class Object3dEntityBuilder;
    void OnMeshArrived() override;
    void AssetDeleted();
};

}  // namespace app
