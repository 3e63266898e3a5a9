/*
 * Copies the bounds of the home's active floor and wall objects once, then tells whether a new box
 * would stand in one of them. Ways gives the offsets to try around a wished point, so a caller can
 * take the first one that IsFreeFor accepts. Objects that move later are not noticed.
 */
#include "app/placement/free_floor.h"

#include <algorithm>

#include "app/catalogue/category_words.h"
#include "app/catalogue/records/object_json.h"
#include "app/home/objects/object_entity.h"
#include "app/home/tree/scene_hierarchy_iterator.h"

namespace app {

using engine::Bounds;
using engine::Vector3;

// All in metres.
static constexpr float RUG = 0.1f;         // the greatest height of what things stand on as on the floor
static constexpr float TOLERANCE = 0.02f;  // between things that touch
static constexpr float STEP = 0.25f, FARTHEST = 4;

FreeFloor::FreeFloor(const SceneHierarchyIterator& home) {
    for (const auto& objects :
         {home.GetAllFloorAssets(), home.GetAllFloorAssetsWithoutLocation(), home.GetAllWallAssets()}) {
        for (const ObjectEntity& object : objects) {
            if (!object.IsActive()) continue;
            const auto& product = object.m_objectJson;
            things.push_back({object.GetRendererBounds(),
                              product && HasAnyWord(product->filters.subType, {"decoracion"})});
        }
    }
}

static bool IsRug(const FreeFloor::Thing& thing) {
    return !thing.isDecoration && thing.bounds.Size().y <= RUG;
}

static bool AreInEachOther(const FreeFloor::Thing& one, const FreeFloor::Thing& newcomer) {
    if (IsRug(one) != IsRug(newcomer)) return false;  // one stands on the other
    const Bounds &there = one.bounds, &here = newcomer.bounds;
    const bool canStandOnIt = !one.isDecoration && !IsRug(one);
    // On the floor, boxes may reach into each other by up to TOLERANCE. One that ends at 1.00 and
    // one that begins at 0.99 only touch, as 0.98 > 0.99 is false.
    const auto overlap = [&](int axis) {
        return there.min[axis] + TOLERANCE < here.max[axis] && there.max[axis] - TOLERANCE > here.min[axis];
    };
    // The tolerance changes sign with what is below. A lamp whose bottom is at 0.74 may stand on a
    // table 0.75 high, as 0.75 > 0.76 is false. Above a decoration of that height it is refused,
    // as 0.75 > 0.72, and it would need 2 cm of air.
    return overlap(0) && overlap(2) && there.min.y < here.max.y &&
           there.max.y > here.min.y + (canStandOnIt ? TOLERANCE : -TOLERANCE);
}

bool FreeFloor::IsFreeFor(const Thing& newcomer) const {
    return std::none_of(things.begin(), things.end(),
                        [&](const Thing& one) { return AreInEachOther(one, newcomer); });
}

std::vector<Vector3> FreeFloor::Ways() {
    std::vector<Vector3> ways;
    // Steps of 0.25 are exact in binary, so the loops meet 0 and 4 precisely: 33 by 33 offsets,
    // with the point itself among them.
    for (float x = -FARTHEST; x <= FARTHEST; x += STEP) {
        for (float z = -FARTHEST; z <= FARTHEST; z += STEP) ways.push_back({x, 0, z});
    }
    std::stable_sort(ways.begin(), ways.end(),
                     [](Vector3 one, Vector3 other) { return one.LengthSquared() < other.LengthSquared(); });
    return ways;
}

}  // namespace app
