/*
 * Ties an object to its wall: it shares the wall's visibility, sits in the room of that wall and
 * leaves the wall when it is hidden or its node is destroyed. Nearly everything goes through
 * m_attachedWall, so AttachTo() must come before the node is placed or the object is shown.
 */
#include "app/home/objects/wall_object_entity.h"

#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"

namespace app {

using engine::Vector3;

engine::SceneObject& WallObjectEntity::GetWallFace() const {
    return isInFrontFaceOfWall ? *m_attachedWall->m_frontFace : *m_attachedWall->m_backFace;
}

void WallObjectEntity::AttachTo(WallEntity& wall) {
    m_attachedWall = wall;
    FollowWallVisibility();
}

void WallObjectEntity::FollowWallVisibility() {
    Owner().SetActive(!m_attachedWall->GetWallVisibility().GetIsHideWall());
}

void WallObjectEntity::TurnAround() {
    Pose().Rotate(Pose().Up(), 180);
}

void WallObjectEntity::LeaveWall() {
    if (m_attachedWall) m_attachedWall->GetWallAssets().RemoveObjectFromWall(*this, true);
}

void WallObjectEntity::HideMe() {
    ObjectEntity::HideMe();
    LeaveWall();
}

void WallObjectEntity::ShowMe() {
    // The object may stand at another wall by now, so that one is looked up first. Attaching also
    // makes the object active again, unless the wall is hidden.
    AttachTo(m_attachedWall->GetWallAssets().WallNowAt(Pose().Position()));
    m_attachedWall->GetWallAssets().AddObjectToWall(*this);
}

void WallObjectEntity::OnDestroyNodeEntity() {
    // The wall lets go of the object first, while the object is still whole.
    LeaveWall();
    ObjectEntity::OnDestroyNodeEntity();
}

void WallObjectEntity::AddObjectEntityToLocationHierarchy() {
    m_attachedWall->GetLocationBehaviour()->AddWallObject3dNode(EntityNode);
}

void WallObjectEntity::OnLooksChanged() {
    if (m_attachedWall) m_attachedWall->GetWallVisibility().FadeWhatHangsOnIt();
}

}  // namespace app
