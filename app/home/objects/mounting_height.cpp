/*
 * Works out at what height a product's bottom goes on a wall and whether the wall is high enough.
 * UsualBottom chooses a height by the product's categories, and Allowed then lowers it where the
 * wall ends too soon. Catalogue sizes come in millimetres and are turned into metres first; all
 * else here is in metres.
 */
#include "app/home/objects/mounting_height.h"

#include <algorithm>
#include <array>
#include <string_view>
#include <utility>

#include "app/catalogue/category_words.h"
#include "app/catalogue/records/object_vexa.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/shell/wall_entity.h"

namespace app {

static constexpr float METRES = WallEntity::FURNITURE_SCALE;  // in a millimetre
static constexpr float SOLID = 0.25f;    // of a wall's height, above and below the highest window together
static constexpr float FLOATING = 0.2f;  // furniture without legs, unless its record says how high

// Where the tops of things hang: the first category that is known decides.
static float TopOf(const ObjectJson& product) {
    // The names are compared whole with the product's lower-cased categories, so they must be in
    // lower case here. A top of 0 for "cortinas" makes the bottom come out as 0 in UsualBottom,
    // whatever their height.
    static constexpr std::array<std::pair<std::string_view, float>, 6> TOPS = {{
        {"iluminacion", 1.8f},
        {"estores", MountingHeight::GetEstorHeight()},
        {"cortinas", 0},
        {"mesas de escritorio de pared", 0.9f},
        {"espejos de pared", MountingHeight::GetMirrorHeight()},
        {"televisores", 1.0f},
    }};
    for (const auto& subType : product.filters.subType) {
        const std::string word = LowerCase(subType);
        const auto known =
            std::find_if(TOPS.begin(), TOPS.end(), [&](const auto& one) { return one.first == word; });
        if (known != TOPS.end()) return known->second;
    }
    return MountingHeight::GetDecorationHeight();
}

static float InTheMiddle(float height) {
    // Reckoned from the standard building height, not from the wall at hand, for which Allowed
    // corrects it. With a building height of 2.6, for example, a thing of 1.35 leaves 1.0 free and
    // gets its bottom at 0.5.
    const float free = BuildMeasures::buildHeight - SOLID - height;
    return free < 0.001f ? MountingHeight::GetVerticalWindowHeight() : free / 2;
}

static float UsualBottom(const ObjectJson& product, float wallHeight) {
    const float height = product.GetNewHeight() * METRES;
    const auto& subType = product.filters.subType;
    if (AnyContainsText(subType, "puerta")) return 0;
    if (AnyContainsText(subType, "ventana")) {
        if (product.IsScalable()) return InTheMiddle(height);
        return HasAnyWord(subType, {"ventana mirador con persiana"})
                   ? MountingHeight::GetVerticalWindowHeight()
                   : MountingHeight::GetWindowHeight();
    }
    // Doors and windows have returned by now. Anything else about as high as the wall or higher
    // starts one gap below the floor.
    if (wallHeight <= height + BuildMeasures::GetTopGap()) return -BuildMeasures::GetTopGap();
    if (product.IsConstructive()) return 0;
    // A height of 0 in the record counts as not given. 350 there means 0.35 metres.
    if (AnyContainsText(subType, "objetos de pared flotantes"))
        return product.info.wallAssetHeight == 0 ? FLOATING : product.info.wallAssetHeight * METRES;
    // A mirror 0.7 high with its top at 1.9 starts at 1.2. One of 2.1 would start below the floor
    // and is put at 0.
    return std::max(TopOf(product) - height, 0.0f);
}

// Its middle must stay below the top of the wall, or it hangs right below that.
static MountingHeight Allowed(float bottom, float height, float wallHeight) {
    if (bottom + height / 2 + BuildMeasures::GetTopGap() < wallHeight) return {bottom, true};
    // On a wall of 2.0, a thing 1.0 high that should start at 1.9 has its middle at 2.4, so it
    // moves down to 1.0 less the gap. The bottom may become negative for things higher than the
    // wall.
    return {wallHeight - height - BuildMeasures::GetTopGap(),
            height - BuildMeasures::GetTopGap() < wallHeight};
}

MountingHeight MountingHeight::Of(const ObjectJson& product, float wallHeight) {
    const float height = product.GetNewHeight() * METRES;
    // Tested from the floor as well, because a bottom below it, as UsualBottom can return, makes
    // the test of the middle easier to pass.
    const bool fitsOnFloor = Allowed(0, height, wallHeight).fits;
    if (AnyContainsText(product.filters.subType, "puerta")) return {0, fitsOnFloor};
    const MountingHeight allowed = Allowed(UsualBottom(product, wallHeight), height, wallHeight);
    return {allowed.bottom, allowed.fits && fitsOnFloor};
}

MountingHeight MountingHeight::Of(const ObjectVexa& box, float wallHeight) {
    // The dimensions of these boxes are used as they are, without METRES.
    const float height = box.info.dimensions.y;
    return Allowed(InTheMiddle(height), height, wallHeight);
}

}  // namespace app
