/*
 * Keeps track of what is attached to one wall and moves it to other walls when rooms change.
 * Windows and doors are in a list of their own, because they cut openings and so make the wall
 * rebuild; everything else just hangs. An opening also goes through the walls merged with this
 * one, so the same door can be in the lists of several walls, while its m_attachedWall names the
 * one it belongs to. Handing over takes an object out of its old wall, attaches it to the new one
 * and adds it there, in that order.
 */
#include "app/home/rooms/wall_assets.h"

#include <algorithm>

#include "app/catalogue/records/object_json.h"
#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/moldings/wall_moldings.h"
#include "app/home/objects/wall_object_3d_entity.h"
#include "app/home/reference_list.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/utils_walls.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"

namespace app {

using engine::Ref;
using engine::Vector3;

static constexpr float FREE_ABOVE = 0.1f;      // a wall must be higher than its objects by this, in metres
// A cosine of 0.9999 is an angle of about 0.8 degrees.
static constexpr float FACING_WALL = 0.9999f;  // the least cosine to the straight way
static constexpr float IN_LINE = 0.9999f;      // that between the parts of a divided wall
static constexpr float SAME_LINE = 0.01f;      // the most metres between their middles

// Returns a copy without null references. The loops below rely on that, since they destroy or hand
// over objects, which changes the lists themselves.
std::vector<Ref<WallObjectEntity>> WallAssets::GetAllAttachedWallObjects() const {
    std::vector<Ref<WallObjectEntity>> objects = m_WallObjectsAttached;
    objects.insert(objects.end(), m_InWallObjectsAttached.begin(), m_InWallObjectsAttached.end());
    std::erase(objects, nullptr);
    return objects;
}

std::vector<std::vector<Vector3>> WallAssets::GetOpenings() const {
    std::vector<std::vector<Vector3>> openings;
    // Keeps openings inside the wall: a door 2.1 m high in a wall of 1 m opens it up to 1 m only.
    const auto within = [this](float height) { return std::clamp(height, 0.0f, _wallEntity.height); };
    for (const auto& object : m_InWallObjectsAttached) {
        if (!object) continue;
        const ObjectJson& product = *object->m_objectJson;
        const bool isScalable = product.IsScalable();
        // Scalable products have a size of their own for each object, others that of the
        // catalogue.
        const float length = isScalable ? object->ObjectDimensions.x : product.info.dimensions.length;
        const float height = isScalable ? object->ObjectDimensions.y : product.info.dimensions.height;
        const Vector3 position = object->Pose().Position();
        // The position is the middle of the lower edge, so half the length goes to either side.
        const Vector3 side = _wallEntity.GetWallDirection() * (length * WallEntity::FURNITURE_SCALE / 2);
        const float bottom = within(position.y),
                    top = within(position.y + height * WallEntity::FURNITURE_SCALE);
        const Vector3 from = position - side, to = position + side;
        openings.push_back(
            {{from.x, bottom, from.z}, {to.x, bottom, to.z}, {to.x, top, to.z}, {from.x, top, from.z}});
    }
    return openings;
}

// Tells whether the object was there, so that callers rebuild a wall only if it loses an opening.
static bool Take(std::vector<Ref<WallObject3dEntity>>& objects, const WallObjectEntity& object) {
    return std::erase_if(objects, [&](const auto& one) { return one.Get() == &object; }) > 0;
}

bool WallAssets::IsInWall(const WallObjectEntity& object) const {
    return std::any_of(m_InWallObjectsAttached.begin(), m_InWallObjectsAttached.end(),
                       [&](const auto& one) { return one.Get() == &object; });
}

void WallAssets::UpdateBaseboards(const WallObjectEntity& object) {
    if (auto* moldings = _wallEntity.GetWallMoldings()) moldings->UpdateBaseboards(object);
}

// --- Attaching and detaching ---

void WallAssets::AddObjectToWall(WallObjectEntity& object) {
    object.isInFrontFaceOfWall = Vector3::Dot(object.Pose().Forward(), _wallEntity.GetWallNormal(false)) > 0;
    auto* product = dynamic_cast<WallObject3dEntity*>(&object);
    // Both conditions are needed, as the list of openings holds only products.
    if (product && OpensWall(object.m_wallAssetTypeSelected)) {
        AddInWallObjectToWall(*product);
        AddObjectToMergedWalls(*product);
    } else {
        AddOnce(m_WallObjectsAttached, object);
    }
    UpdateBaseboards(object);
    _wallEntity.GetWallVisibility().FadeWhatHangsOnIt();
}

void WallAssets::AddInWallObjectToWall(WallObject3dEntity& object) {
    // An object that is already listed is not added twice, but the wall is rebuilt all the same.
    // ReBuildWallObjectsHeight relies on this to move an opening in the merged walls.
    if (!IsInWall(object)) m_InWallObjectsAttached.push_back(object);
    _wallEntity.ReBuildWall();
}

void WallAssets::AddObjectToMergedWalls(WallObject3dEntity& object) {
    for (const auto& wall : WallMergedEntityComponent::GetMergedWalls(_wallEntity)) {
        // Merged walls may cover only part of this one, so only those that reach the object get an
        // opening.
        if (!WallMergedEntityComponent::IsWithinLength(*wall, object.Pose().Position())) continue;
        // Not AddObjectToWall, which would pass the object on to the walls merged with that one,
        // and so back here.
        wall->GetWallAssets().AddInWallObjectToWall(object);
        wall->GetWallAssets().UpdateBaseboards(object);
    }
}

void WallAssets::RemoveObjectFromWall(WallObjectEntity& object, bool removeInMergedWalls) {
    if (Take(m_InWallObjectsAttached, object)) {
        if (removeInMergedWalls) {
            for (const auto& wall : WallMergedEntityComponent::GetMergedWalls(_wallEntity)) {
                // False keeps the removal from going back and forth between merged walls. A wall
                // that doesn't have the object stays as it is and isn't rebuilt.
                wall->GetWallAssets().RemoveObjectFromWall(object, false);
            }
        }
        _wallEntity.ReBuildWall();
    } else {
        std::erase(m_WallObjectsAttached, &object);
    }
    UpdateBaseboards(object);
}

// Closes the opening here and in the merged walls but leaves the baseboards alone, unlike
// RemoveObjectFromWall.
void WallAssets::RemoveWallObjectHole(WallObject3dEntity& object) {
    const auto close = [&](WallEntity& wall) {
        if (Take(wall.GetWallAssets().m_InWallObjectsAttached, object)) wall.ReBuildWall();
    };
    if (!IsInWall(object)) return;
    close(_wallEntity);
    for (const auto& wall : WallMergedEntityComponent::GetMergedWalls(_wallEntity)) close(*wall);
}

void WallAssets::DestroyAllWallAssets() {
    for (const auto& object : GetAllAttachedWallObjects()) object->DestroyMe();
}

// --- Moving to other walls ---

bool WallAssets::LiesOn(const WallEntity& newWall, const WallObjectEntity& object) const {
    const Vector3 start = newWall.m_startVertex->GetPosition(), way = newWall.GetWallDirection();
    Vector3 position = object.Pose().Position();
    // Compares on the level of the wall's start, so that the height of the object doesn't count as
    // distance.
    position.y = start.y;
    const float along = Vector3::Dot(position - start, way);
    if (along <= 0 || along >= Vector3::Distance(start, newWall.m_endVertex->GetPosition())) return false;
    const engine::Bounds bounds = object.GetRendererBounds();
    // A door may reach above the low wall that it stands in, and above each part of that.
    if (newWall.height < _wallEntity.height && bounds.max.y >= newWall.height) return false;

    // Leads from the object to the nearest point on the middle line of the new wall.
    const Vector3 toWall = start + way * along - position;
    if (IsInWall(object)) return toWall.Length() <= newWall.halfWidth;
    // The object must look at the wall from where it hangs.
    const float depth = std::fabs(bounds.Size().x * way.z) + std::fabs(bounds.Size().z * way.x);
    return toWall.Length() <= newWall.width + depth / 2 &&
           Vector3::Dot(toWall.Normalized(), object.Pose().Forward()) > FACING_WALL;
}

void WallAssets::AssignAllWallAssets(WallEntity& newWall) {
    const bool isOfThisRoom = newWall.GetLocationBehaviour() == _wallEntity.GetLocationBehaviour();
    // Objects stay within their room here, and handing them to the wall they are on would only
    // remove and add them again.
    if (&newWall == &_wallEntity || !isOfThisRoom) return;
    for (const auto& object : GetAllAttachedWallObjects()) {
        if (LiesOn(newWall, *object)) HandOver(*object, newWall);
    }
}

void WallAssets::HandOver(WallObjectEntity& object, WallEntity& newWall) {
    if (object.m_attachedWall != &_wallEntity) {  // a neighbour's door, which only opens this wall
        RemoveObjectFromWall(object, false);
        // The door keeps belonging to the neighbour; only the opening moves. The cast holds
        // because an object of another wall gets here through the list of openings, which contains
        // only products.
        return newWall.GetWallAssets().AddInWallObjectToWall(static_cast<WallObject3dEntity&>(object));
    }
    // Also closes the opening in the walls merged with the old one. AddObjectToWall below cuts it
    // again in the new wall and those merged with that.
    RemoveObjectFromWall(object, true);
    // Has to be asked before AttachTo, while the object still refers to its old wall.
    const bool isOtherRoom = newWall.GetLocationBehaviour() != object.m_attachedWall->GetLocationBehaviour();
    object.AttachTo(newWall);
    if (isOtherRoom) object.RelocateNode();
    newWall.GetWallAssets().AddObjectToWall(object);
}

void WallAssets::HandOverLost(const std::vector<Ref<WallEntity>>& newWalls) {
    for (const auto& object : GetAllAttachedWallObjects()) {
        // Leaves alone what belongs to a neighbour and what still lies on this wall.
        if (object->m_attachedWall != &_wallEntity || LiesOn(_wallEntity, *object)) continue;
        const auto wall = std::find_if(newWalls.begin(), newWalls.end(),
                                       [&](const auto& one) { return LiesOn(*one, *object); });
        // The first wall that fits takes the object. If none does, it stays attached here.
        if (wall != newWalls.end()) HandOver(*object, **wall);
    }
}

// Finds the part of a divided wall that now covers the point. This wall is asked first, then the
// others of the room in their sequence, and this wall is also the answer when none fits.
WallEntity& WallAssets::WallNowAt(Vector3 point) const {
    const auto isThere = [&](const WallEntity& wall) {
        const Vector3 aside = wall.m_startVertex->GetPosition() - _wallEntity.m_startVertex->GetPosition();
        return wall.Owner().IsActive() && WallMergedEntityComponent::IsWithinLength(wall, point) &&
               Utils::AreWallsInSameDirection(wall, _wallEntity, IN_LINE) &&
               std::fabs(Vector3::Dot(aside, _wallEntity.GetWallNormal())) < SAME_LINE;
    };
    if (isThere(_wallEntity)) return _wallEntity;
    const Location& room = _wallEntity.GetLocationBehaviour()->GetLocation();
    for (const auto& wall : room.GetLocationGraph().GetWallsInSequence()) {
        if (isThere(*wall)) return *wall;
    }
    return _wallEntity;
}

std::optional<Vector3> WallAssets::PlaceBelow(float wallHeight, const WallObjectEntity& object) {
    float height = object.GetRendererBounds().Size().y;
    if (const auto* product = dynamic_cast<const WallObject3dEntity*>(&object)) {
        const bool isScalable = product->m_objectJson->IsScalable();
        height = (isScalable ? product->ObjectDimensions.y : product->m_objectJson->GetHeight()) *
                 WallEntity::FURNITURE_SCALE;
    }
    // In a wall of 1 m, an object of 0.95 m finds no place. One of 0.5 m at a height of 0.8 would
    // reach 1.3, so it moves down to 0.5 less the gap at the top. One that ends below the top
    // keeps its place.
    if (height >= wallHeight - FREE_ABOVE) return {};
    Vector3 place = object.Pose().Position();
    if (place.y + height >= wallHeight) place.y = wallHeight - height - BuildMeasures::GetTopGap();
    return place;
}

void WallAssets::ReBuildWallObjectsHeight() {
    std::erase(m_InWallObjectsAttached, nullptr);
    std::erase(m_WallObjectsAttached, nullptr);
    for (const auto& object : GetAllAttachedWallObjects()) {
        const auto place = PlaceBelow(_wallEntity.height, *object);
        if (!place) {
            // Before the object is destroyed, so that its opening closes here and in the merged
            // walls while it can still be found in the lists.
            RemoveObjectFromWall(*object, true);
            object->DestroyMe();
            continue;
        }
        // Saves rebuilding the merged walls for an object that hasn't moved.
        if (*place == object->Pose().Position()) continue;
        object->Pose().SetPosition(*place);
        // The object is in the merged walls already; this makes them cut the opening at its new
        // height.
        if (IsInWall(*object)) AddObjectToMergedWalls(static_cast<WallObject3dEntity&>(*object));
    }
}

}  // namespace app
