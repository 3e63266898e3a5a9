/*
 * Brings products, boxes and objects that already hang into one form, a size with the distance of
 * its origin from the wall's middle, and tests it against what else hangs there. The constructors
 * fill these fields and BoxAt turns them into an oriented box at a given pose. Meets compares that
 * box with the objects on the wall and on the walls merged with it. RunsIntoOthers and HidesOthers
 * differ in the neighbours they let it count.
 */
#include "app/placement/wall_object_shape.h"

#include <algorithm>

#include "app/catalogue/records/object_vexa.h"
#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/objects/vexa_wall_cube_entity.h"
#include "app/home/objects/wall_object_3d_entity.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/world_manager.h"
#include "app/placement/oriented_bounding_box.h"

namespace app {

using engine::Quaternion;
using engine::Vector3;

static constexpr float FREE_BEFORE_OPENING = 0.01f;  // of both faces: nothing may stand right before a door

// Relies on type and size being declared before originBeforeWall, which is computed from both.
// With a wall 0.1 wide and a thing 0.3 deep, the origin lies 0.2 from the wall's middle.
WallObjectShape::WallObjectShape(const ObjectJson& product)
    : type(WorldManager::ParseWallAssetType(product)),
      size(Vector3{product.GetNewLength(), product.GetNewHeight(), product.GetWidth()} *
           WallEntity::FURNITURE_SCALE),
      originBeforeWall(OpensWall(type) ? 0 : (BuildMeasures::GetWidth() + size.z) / 2) {}

WallObjectShape::WallObjectShape(const ObjectVexa& box)
    : size(box.info.dimensions), originBeforeWall(BuildMeasures::GetWidth() / 2) {}

WallObjectShape::WallObjectShape(const WallObjectEntity& object) : type(object.m_wallAssetTypeSelected) {
    if (const auto* box = dynamic_cast<const VexaWallCubeEntity*>(&object)) {
        size = {box->GetWidth(), box->GetHeight(), box->GetLength()};
        originBeforeWall = BuildMeasures::GetWidth() / 2;
        return;
    }
    *this = WallObjectShape(*object.m_objectJson);
    // The assignment above has put the product's type here, so the object's own has to be set
    // again.
    type = object.m_wallAssetTypeSelected;
    // originBeforeWall stays that of the unscaled depth: the origin doesn't move, and BoxAt shifts
    // the middle by half the difference to keep the back at the wall.
    if (object.m_objectJson->IsScalable())
        size = static_cast<const WallObject3dEntity&>(object).ObjectDimensions * WallEntity::FURNITURE_SCALE;
}

engine::OrientedBox WallObjectShape::BoxAt(Vector3 origin, Quaternion rotation) const {
    Vector3 half = size / 2;
    // Forward points into the wall. A box 0.4 deep has its origin at its back, which gives -0.2:
    // its middle lies that far out in the room.
    const float toMiddle = OpensWall(type) ? 0 : originBeforeWall - (BuildMeasures::GetWidth() + size.z) / 2;
    if (OpensWall(type)) half.z = std::max(half.z, BuildMeasures::GetWidth() / 2 + FREE_BEFORE_OPENING);
    return {origin + Vector3::Up() * half.y + rotation * Vector3::Forward() * toMiddle, half, rotation};
}

bool WallObjectShape::Meets(const WallEntity& wall, Vector3 origin, Quaternion rotation,
                            const std::function<bool(const WallObjectEntity&)>& counts) const {
    const OrientedBoundingBox box(BoxAt(origin, rotation));
    const auto isHit = [&](const WallEntity& one) {
        const auto objects = one.GetWallAssets().GetAllAttachedWallObjects();
        return std::any_of(objects.begin(), objects.end(), [&](const auto& other) {
            return counts(*other) && box.IsIntersect(WallObjectShape(*other).BoxAt(other->Pose().Position(),
                                                                                   other->Pose().Rotation()));
        });
    };
    const auto merged = WallMergedEntityComponent::GetMergedWalls(wall);
    return isHit(wall) ||
           std::any_of(merged.begin(), merged.end(), [&](const auto& one) { return isHit(*one); });
}

bool WallObjectShape::RunsIntoOthers(const WallEntity& wall, Vector3 origin, Quaternion rotation,
                                     const WallObjectEntity* self) const {
    // An object that already hangs there would meet its own box, hence self.
    return TakesWholeWall(type) && Meets(wall, origin, rotation, [&](const WallObjectEntity& other) {
               return &other != self && TakesWholeWall(other.m_wallAssetTypeSelected);
           });
}

bool WallObjectShape::HidesOthers(const WallEntity& wall, Vector3 origin, Quaternion rotation) const {
    return Meets(wall, origin, rotation, [&](const WallObjectEntity& other) {
        const WallAssetTypes its = other.m_wallAssetTypeSelected;
        return !(HangsBeforeWindows(type) && OpensWall(its)) && !(OpensWall(type) && HangsBeforeWindows(its));
    });
}

}  // namespace app
