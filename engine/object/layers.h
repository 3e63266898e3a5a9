// Named layers: what a scene object belongs to, and masks that choose among them.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

namespace engine {

using LayerMask = uint32_t;
inline constexpr LayerMask ALL_LAYERS = 0xFFFFFFFF;

class Layers {
public:
    // The number of a layer, 0 to 31. A new name takes the next free number; "Default" is 0.
    static int Index(std::string_view name);
    static const std::string& Name(int index);
    static LayerMask Mask(std::initializer_list<std::string_view> names);
};

}  // namespace engine
