// Lists of references that hold each thing once, in the order in which things came.
#pragma once

#include <algorithm>
#include <type_traits>
#include <vector>

#include "engine/object/object.h"

namespace app {

template <class T, class One>  // a reference or a pointer
bool Contains(const std::vector<engine::Ref<T>>& list, const One& one) {
    return std::find(list.begin(), list.end(), one) != list.end();
}

// False when it is there already.
template <class T>
bool AddOnce(std::vector<engine::Ref<T>>& list, const std::type_identity_t<engine::Ref<T>>& one) {
    if (Contains(list, one)) return false;
    list.push_back(one);
    return true;
}

}  // namespace app
