/*
 * Turns a pointer ray into the point where something would rest: on the floor, under a ceiling or
 * on top of furniture. The searches are raycasts limited to certain layers, and an empty result
 * means that the ray met nothing that counts. Points on the floor get height 0 whatever the height
 * of the hit, so the ground is taken to lie there. Nothing is kept between calls.
 */
#include "app/placement/resting_place.h"

#include <algorithm>

#include "app/catalogue/category_words.h"
#include "app/catalogue/records/object_json.h"
#include "app/home/objects/wall_object_entity.h"
#include "engine/physics/collider.h"

namespace app {

using engine::Hit;
using engine::INFINITE;
using engine::Layers;
using engine::Physics;
using engine::Vector3;

static Vector3 OnFloor(Vector3 point) {
    return {point.x, 0, point.z};
}

RestingPlace::Place RestingPlace::OnGround(const engine::Ray& pointer, float reach) {
    const auto hit = Physics::Raycast(pointer, reach, Layers::Mask({"Ground"}));
    return hit ? Place(OnFloor(hit->point)) : std::nullopt;
}

RestingPlace::Place RestingPlace::UnderCeiling(const engine::Ray& pointer) {
    const engine::LayerMask ceilings = Layers::Mask({"Ceiling"});
    const auto hit = Physics::Raycast(pointer, INFINITE, ceilings);
    if (!hit) return {};
    // Looked at from above, that is the roof.
    const auto inside = Physics::Raycast({OnFloor(hit->point), Vector3::Up()}, INFINITE, ceilings);
    // When the ray up from the floor meets no ceiling, the first hit has to do.
    return inside ? inside->point : hit->point;
}

static bool Carries(const ObjectEntity& object) {
    const auto* onWall = dynamic_cast<const WallObjectEntity*>(&object);
    // Whatever isn't a wall object carries things. A wall object needs this type or one of the
    // subtypes below, and without its record it carries nothing.
    if (!onWall || onWall->m_wallAssetTypeSelected == WallAssetTypes::mesaPared) return true;
    if (!object.m_objectJson) return false;
    const auto& subType = object.m_objectJson->filters.subType;
    return AnyContainsText(subType, "estanterias") || AnyContainsText(subType, "flotantes");
}

// Whoever points at the side of a table means its top.
static Vector3 TopOf(const Hit& hit) {
    constexpr float LEVEL = 0.7f, INWARDS = 0.03f;
    if (hit.normal.y > LEVEL) return hit.point;
    // Goes 3 cm into the side and 3 cm above the collider's box, so that the ray down meets the
    // top and doesn't slip past its edge. Only the same collider counts; if it isn't met, the
    // point on the side is kept.
    Vector3 above = hit.point - hit.normal * INWARDS;
    above.y = hit.collider->WorldBounds().max.y + INWARDS;
    std::array<Hit, 8> buffer;
    for (const Hit& below :
         Physics::RaycastAll({above, Vector3::Down()}, buffer, INFINITE, 1u << hit.object->Layer())) {
        if (below.collider == hit.collider) return below.point;
    }
    return hit.point;
}

RestingPlace::Place RestingPlace::OnFurniture(const engine::Ray& pointer,
                                              std::span<const engine::Ref<ObjectEntity>> moving,
                                              float reach) {
    std::array<Hit, 16> buffer;
    // The first hit that isn't skipped decides, so the hits have to come in order from the pointer
    // outwards.
    for (const Hit& hit :
         Physics::RaycastAll(pointer, buffer, reach, Layers::Mask({"Ground", "Asset", "WallAsset"}))) {
        const auto* object = hit.object->GetAbove<ObjectEntity>();
        if (!object) return OnFloor(hit.point);
        const bool isMoving = std::find(moving.begin(), moving.end(), object) != moving.end();
        if (isMoving || object->HangsFromCeiling()) continue;
        return Carries(*object) ? TopOf(hit) : OnFloor(hit.point);
    }
    return {};
}

}  // namespace app
