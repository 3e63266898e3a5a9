// Values in descriptions, which may come from anybody: each throws when it makes no sense.
#pragma once

#include <cmath>
#include <limits>

#include "cloud/rendering/order.h"
#include "engine/math/vector.h"

namespace cloud::rendering {

// The comparison is negated because NaN compares false with everything and is thus refused as
// well. The limit itself still passes, on either side of zero.
inline double Sound(const Json& value, double largest) {
    const auto number = value.get<double>();
    if (!(std::fabs(number) <= largest))
        throw Refusal("The description of the home holds impossible numbers");
    return number;
}
inline float Sound(const Json& value) {
    return static_cast<float>(Sound(value, 1e5));
}
// The bound keeps the cast within int's range; a fraction is cut off, so 3.7 becomes 3.
inline int SoundId(const Json& value) {
    return static_cast<int>(Sound(value, std::numeric_limits<int>::max()));
}
// Missing and null both mean the usual value; anything else must pass as a number or throws.
inline float SoundOr(const Json& record, const char* name, float usual) {
    const auto found = record.find(name);
    return found == record.end() || found->is_null() ? usual : Sound(*found);
}
inline engine::Vector3 SoundVector(const Json& record) {
    return {Sound(record.at("x")), Sound(record.at("y")), Sound(record.at("z"))};
}

}  // namespace cloud::rendering
