// How large an object is for the eye, which decides how fine its textures are.
#pragma once

namespace app {

enum class EntitySize { Small = 0, Medium = 1, Large = 2, ExtraLarge = 3, Null = 4 };

// The enumerator's name: part of the keys under which materials and textures are kept.
constexpr const char* NameOf(EntitySize size) {
    constexpr const char* NAMES[] = {"Small", "Medium", "Large", "ExtraLarge", "Null"};
    return NAMES[static_cast<int>(size)];
}

}  // namespace app
