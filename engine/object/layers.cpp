/*
 * Hands out layer numbers in the order in which names first turn up, from one list for the whole
 * program.
 */
#include "engine/object/layers.h"

#include <algorithm>
#include <stdexcept>
#include <vector>

namespace engine {
namespace {

std::vector<std::string>& Names() {
    static std::vector<std::string> names{"Default"};
    return names;
}

}  // namespace

int Layers::Index(std::string_view name) {
    auto& names = Names();
    const auto found = std::find(names.begin(), names.end(), name);
    if (found != names.end()) return static_cast<int>(found - names.begin());
    // Every number must fit a bit of the mask, so the 33rd different name throws.
    if (names.size() == 32) throw std::length_error("There are 32 layers already");
    names.emplace_back(name);
    return static_cast<int>(names.size() - 1);
}

const std::string& Layers::Name(int index) {
    return Names().at(static_cast<size_t>(index));
}

LayerMask Layers::Mask(std::initializer_list<std::string_view> names) {
    LayerMask mask = 0;
    // Unknown names are added on the way: "Default" and the first new name give 1 | 2 = 3.
    for (const auto name : names) mask |= 1u << Index(name);
    return mask;
}

}  // namespace engine
