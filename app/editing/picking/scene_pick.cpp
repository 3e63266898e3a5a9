/*
 * Turns a ray from the camera into the one scene object it stands for. PickFromScene goes through
 * the hits in turn, passes over what belongs to a see-through wall, remembers the first sign it
 * meets and decides at the first hit that is no sign. There SmallestAround searches a small sphere
 * for objects, and in the plan BesideFinger widens the search for walls and what hangs on them.
 * Nothing is kept from one call to the next.
 */
#include "app/editing/picking/scene_pick.h"

#include <algorithm>
#include <array>
#include <optional>

#include "app/catalogue/category_words.h"
#include "app/catalogue/records/object_json.h"
#include "app/home/joining/wall_map.h"
#include "app/home/objects/vexa_box.h"
#include "app/home/objects/wall_object_entity.h"
#include "app/home/plan/screen_scale.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"
#include "app/placement/room_outline.h"
#include "app/ui/pointer/input_utils.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"

namespace app {

using engine::Hit;
using engine::Layers;
using engine::Physics;
using engine::Ray;
using engine::SceneObject;
using engine::Vector3;

static constexpr float REACH = 0.15f;  // around the hit, in metres
// Lifts the start of the ray in IsInNextRoom off the surface that was hit, so that this surface
// doesn't block it.
static constexpr float HAIR = 0.01f;

// Floors, walls and signs are left out, so that SmallestAround can't return them.
static engine::LayerMask Objects() {
    return Layers::Mask({"Asset", "WallAsset"});
}

// The camera looks through some walls, and through what hangs on them.
static bool IsFaded(const SceneObject& object) {
    const auto* wall = object.GetAbove<WallEntity>();
    // The wall that something is attached to replaces one found among its parents. With neither,
    // the object counts as seen.
    if (const auto* hanging = object.GetAbove<WallObjectEntity>()) wall = hanging->m_attachedWall.Get();
    return wall && wall->GetWallVisibility().m_isWallTransparent;
}

// The nearest wall in the plan, or what hangs on it, that a finger reaches: all of them are thin.
static SceneObject* BesideFinger(Vector3 point) {
    if (!InputUtils::isMobile()) return nullptr;
    constexpr float LEAST_METRES = 0.25f, LEAST_UNITS = 12;
    // At 0.01 metres per unit, 12 units are 0.12 m, so 0.25 m holds; at 0.05 they are 0.6 m, and
    // that holds.
    float reach = std::max(LEAST_METRES, LEAST_UNITS * MetresPerUnit(*engine::Camera::Main(), point));
    SceneObject* nearest = nullptr;
    // Each accepted offer shortens the reach, so a later one must be strictly nearer. Signs are
    // offered first and win a tie against a wall.
    const auto offer = [&](SceneObject& object, float distance) {
        if (distance >= reach || IsFaded(object)) return;
        reach = distance;
        nearest = &object;
    };
    std::array<engine::Collider*, 64> buffer;
    const Vector3 above = engine::Camera::Main()->Pose().Position();
    // The capsule stands from height zero up to the camera, so that signs are found whatever their
    // height.
    for (engine::Collider* sign : Physics::OverlapCapsule({point.x, 0, point.z}, {point.x, above.y, point.z},
                                                          reach, buffer, Layers::Mask({"TopView"}))) {
        if (!sign->Owner().GetAbove<WallObjectEntity>()) continue;
        const Vector3 place = sign->WorldBounds().ClosestPoint(point);
        // With the height of the point put in, only the horizontal distance counts.
        offer(sign->Owner(), Vector3::Distance({place.x, point.y, place.z}, point));
    }
    for (const WallEntity* wall : WallMap::Instance().Near(point, point, reach)) {
        if (!wall->m_frameMeshCollider->IsActive()) continue;
        const Vector3 start = wall->m_startVertex->GetPosition(), end = wall->m_endVertex->GetPosition();
        offer(wall->m_frameMeshCollider->Owner(), DistanceToWall({point.x, start.y, point.z}, start, end));
    }
    return nearest;
}

// --- Among objects ---

static float Volume(const ObjectEntity& object) {
    // A box has its own measures; a product's are scaled side by side, so that both volumes can be
    // compared.
    if (const auto* box = dynamic_cast<const VexaBox*>(&object))
        return box->GetHeight() * box->GetWidth() * box->GetLength();
    const ObjectJson& product = *object.m_objectJson;
    constexpr float METRES = WallEntity::FURNITURE_SCALE;
    return product.GetWidth() * METRES * product.GetHeight() * METRES * product.GetLength() * METRES;
}

// On the other side of a wall, whatever its distance. Doors and windows are in the wall.
static bool IsInNextRoom(const ObjectEntity& object, const Hit& hit) {
    const auto* hanging = dynamic_cast<const WallObjectEntity*>(&object);
    if (hanging && OpensWall(hanging->m_wallAssetTypeSelected)) return false;
    // A wall face between the hit and the middle of the object puts it in the next room.
    const Vector3 from = hit.point + hit.normal * HAIR, way = object.GetRendererBounds().Center() - from;
    return Physics::Raycast({from, way.Normalized()}, way.Length(), Layers::Mask({"WallFace"})).has_value();
}

// Returns the part that owns the collider, not its entity, or null if nothing suitable is in
// reach.
static SceneObject* SmallestAround(const Hit& hit) {
    std::array<engine::Collider*, 64> buffer;
    SceneObject* smallest = nullptr;
    std::pair<float, float> least{engine::INFINITE, engine::INFINITE};  // volume, then distance
    for (engine::Collider* collider : Physics::OverlapSphere(hit.point, REACH, buffer, Objects())) {
        const auto* object = collider->Owner().GetAbove<ObjectEntity>();
        if (!object || IsFaded(collider->Owner()) || IsInNextRoom(*object, hit)) continue;
        const Vector3 nearest = collider->WorldBounds().ClosestPoint(hit.point);
        // Pairs compare by volume first: 0.01 at 0.14 m beats 0.5 at 0 m. Distance decides only
        // between equal volumes.
        const std::pair size{Volume(*object), Vector3::Distance(nearest, hit.point)};
        if (size >= least) continue;
        least = size;
        smallest = &collider->Owner();
    }
    return smallest;
}

// Needs a part with an ObjectEntity above it, as SmallestAround returns. An object without a
// product record counts as decoration too.
static bool IsDecoration(const SceneObject& picked) {
    const auto* object = picked.GetAbove<ObjectEntity>();
    return !object->m_objectJson || AnyContainsText(object->m_objectJson->filters.subType, "decoracion");
}

static bool IsShownCorner(const SceneObject& object) {
    const auto* corner = object.GetAbove<VertexEntity>();
    return corner && corner->circleSprite->IsEnabled();
}

// --- Along the ray ---

SceneObject* PickFromScene(const Ray& ray, bool isPlan) {
    static const engine::LayerMask PICKABLE =
        Layers::Mask({"Floor", "Wall", "WallFace", "Asset", "WallAsset", "TopView"});
    const int sign = Layers::Index("TopView"), floor = Layers::Index("Floor");
    std::array<Hit, 64> buffer;
    SceneObject* onTop = nullptr;
    // The first hit that is neither faded nor a sign ends the loop, so the hits have to come
    // nearest first.
    for (const Hit& hit : Physics::RaycastAll(ray, buffer, engine::INFINITE, PICKABLE)) {
        SceneObject& object = *hit.object;
        if (IsFaded(object)) continue;
        if (object.Layer() == sign) {
            // A corner that is drawn wins at once, even over a sign met before it.
            if (IsShownCorner(object)) return &object;
            if (!onTop) onTop = &object;
            continue;
        }
        const bool isWall = object.GetAbove<WallEntity>();
        // In the plan a wall that is hit directly is meant itself, unless a sign lies above it.
        SceneObject* near = isPlan && isWall && !onTop ? nullptr : SmallestAround(hit);
        // Things that stand below a sign are still there to be picked, but not what the sign stands for.
        if (onTop) return near && IsDecoration(*near) ? near : onTop;
        if (near) return near;
        SceneObject* beside = isPlan && object.Layer() == floor ? BesideFinger(hit.point) : nullptr;
        return beside ? beside : &object;
    }
    // Without a hit to search around, the origin serves: BesideFinger measures horizontally, which
    // suits a ray straight down.
    return onTop || !isPlan ? onTop : BesideFinger(ray.origin);
}

}  // namespace app
