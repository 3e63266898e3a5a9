// What people see of the scene may be behind: a host that takes its time with a picture takes this over.
#pragma once

#include <functional>

namespace engine {

struct ShownPicture {
    // Whether people still see an earlier picture than the latest one that a host was asked for.
    static inline std::function<bool()> isDue = [] { return false; };
};

}  // namespace engine
