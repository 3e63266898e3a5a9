// The letters of everything that people read. A host that can show other ones takes this over.
#pragma once

#include <functional>
#include <string>

namespace engine {

struct Letters {
    // From a font file in Base64, for texts of a weight; 0: of every weight. What it lacks is written as
    // usual.
    static inline std::function<void(const std::string& file, int weight)> add = [](const std::string&, int) {
    };
};

}  // namespace engine
