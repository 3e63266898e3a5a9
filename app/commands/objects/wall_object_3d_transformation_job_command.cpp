/*
 * Reads where a wall object is and puts it back there, for moves that are done, undone and redone
 * by the same path.
 */
#include "app/commands/objects/wall_object_3d_transformation_job_command.h"

#include "app/core/texts/localization_helper.h"
#include "app/home/objects/wall_object_entity.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/shell/wall_entity.h"

namespace app {

using engine::Vector3;

WallPlace WallPlace::Of(const WallObjectEntity& object) {
    return {object.m_attachedWall, object.Pose().Position(), object.Pose().Rotation()};
}

void WallPlace::Take(WallObjectEntity& object) const {
    // The stored wall is only asked which one is now at the position; all that follows works with
    // that answer.
    const engine::Ref<WallEntity> from = object.m_attachedWall,
                                  to = wall->GetWallAssets().WallNowAt(position);
    if (from != to) from->GetWallAssets().RemoveObjectFromWall(object, true);
    object.Pose().SetPosition(position);
    object.Pose().SetRotation(rotation);
    object.AttachTo(*to);
    // Compared by location behaviour, so a move between walls that share one leaves the node where
    // it is.
    if (from->GetLocationBehaviour() != to->GetLocationBehaviour()) object.RelocateNode();
    to->GetWallAssets().AddObjectToWall(object);
}

void WallObject3dTransformationJobCommand::Put(const WallPlace& place) {
    place.Take(*_wallObject3dEntity);
}

std::string WallObject3dTransformationJobCommand::Summary() const {
    return Localized("JOB_06", "Objeto movido");
}

}  // namespace app
