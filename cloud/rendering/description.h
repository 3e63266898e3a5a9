// Values in descriptions, which may come from anybody: each throws when it makes no sense.
#pragma once

#include <cmath>

#include "cloud/rendering/order.h"
#include "engine/math/matrix.h"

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

// A node's, within the one above it.
inline engine::Matrix4 PoseOf(const Json& node) {
    const Json& place = node.at("transform");
    return engine::Matrix4::Pose(SoundVector(place.at("position")),
                                 engine::Quaternion::Euler(SoundVector(place.at("rotationAngles"))),
                                 SoundVector(place.at("scale")));
}

// One of a mesh's lists; empty when there is none.
inline std::vector<float> NumbersIn(const Json& geometry, const char* name) {
    std::vector<float> numbers;
    if (!geometry.contains(name)) return numbers;
    const Json& list = geometry.at(name).at("valuesArray");
    numbers.reserve(list.size());
    for (const Json& one : list) numbers.push_back(Sound(one));
    return numbers;
}

}  // namespace cloud::rendering
