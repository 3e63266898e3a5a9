// Values in descriptions, which may come from anybody: each throws when it makes no sense.
#pragma once

#include <cmath>

#include "cloud/rendering/order.h"
#include "engine/math/vector.h"

namespace cloud::rendering {

inline float Sound(const Json& value) {
    constexpr float LARGEST = 1e5f;
    const auto number = value.get<float>();
    if (!(std::fabs(number) <= LARGEST))
        throw Refusal("The description of the home holds impossible numbers");
    return number;
}
inline float SoundOr(const Json& record, const char* name, float usual) {
    const auto found = record.find(name);
    return found == record.end() || found->is_null() ? usual : Sound(*found);
}
inline engine::Vector3 SoundVector(const Json& record) {
    return {Sound(record.at("x")), Sound(record.at("y")), Sound(record.at("z"))};
}

}  // namespace cloud::rendering
