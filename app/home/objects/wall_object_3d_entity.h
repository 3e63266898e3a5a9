// A product of the catalogue on a wall: a door, a window, a picture.
#pragma once

#include "app/home/objects/wall_object_entity.h"

namespace app {

class WallObjectPlaceHolderController;

class WallObject3dEntity final : public WallObjectEntity {
public:
    engine::Vector3 ObjectDimensions;  // length, height, width in millimetres, of scalable doors and windows

    void SetWallAssetType(WallAssetTypes newWallAssetType) override;
    void UpdateObject(const std::shared_ptr<ObjectJson>& objectJson) override;

    // --- In the plan ---
    void EnableTopSprite();  // it can be picked there
    void DisableTopSprite();

    std::shared_ptr<Data> GetData(bool regenerate) override;  // a new record each time, with the same id

private:
    friend class WallObject3dEntityBuilder;
    void SetupEntity() override;
    engine::Vector3 GetMeshScale() const override;
    bool NeedsExactCollider() const override;

    engine::Ref<WallObjectPlaceHolderController> m_topSpriteController;
};

}  // namespace app
