// The profiles of baseboards and ceiling cornices. Stored in projects by number.
#pragma once

namespace app {

enum class MoldingsId {
    baseboardBisel = 0,
    baseboardCurve,
    baseboardClassic,
    ceilingCorniceCurve,
    ceilingCorniceClassic,
    none,
};
constexpr const char* NameOf(MoldingsId id) {
    constexpr const char* NAMES[] = {"baseboardBisel",      "baseboardCurve",        "baseboardClassic",
                                     "ceilingCorniceCurve", "ceilingCorniceClassic", "none"};
    return NAMES[static_cast<int>(id)];
}
constexpr const char* RecordName(MoldingsId) {
    return "MoldingsId";
}

}  // namespace app
