// An object on a wall: a product of the catalogue or a box of the user's own size.
#pragma once

#include "app/home/objects/object_entity.h"
#include "app/home/rooms/wall_asset_types.h"

namespace app {

class WallEntity;

class WallObjectEntity : public ObjectEntity {
public:
    engine::Ref<WallEntity> m_attachedWall;
    void AttachTo(WallEntity& wall);  // which has to take it, too
    void FollowWallVisibility();      // on a hidden wall it is hidden

    bool isInFrontFaceOfWall = false;  // the wall sets it when it takes the object
    engine::SceneObject& GetWallFace() const;

    WallAssetTypes m_wallAssetTypeSelected = WallAssetTypes::pared;
    float m_height = 0;  // where objects of this kind are usually hung, in metres
    virtual void SetWallAssetType(WallAssetTypes newWallAssetType) = 0;

    void TurnAround();

    // A hidden object leaves its wall, which closes its opening; a shown one is back where it stands now.
    void HideMe() override;
    void ShowMe() override;
    void OnDestroyNodeEntity() override;

protected:
    void AddObjectEntityToLocationHierarchy() override;  // to the room of its wall
    void OnLooksChanged() override;

private:
    void LeaveWall();
};

}  // namespace app
