// The interface is designed with letters of six weights, 300 to 800. An edition may have others in their
// place.
#pragma once

#include <map>

#include "engine/host.h"

namespace engine {

class FontWeights {
public:
    static void Replace(int designed, int wanted) { replaced[designed] = wanted; }
    static int Of(int designed) {
        const auto found = replaced.find(designed);
        return found == replaced.end() ? designed : found->second;
    }
    static TextStyle Applied(TextStyle style) {
        style.weight = Of(style.weight);
        return style;
    }

private:
    static inline std::map<int, int> replaced;
};

}  // namespace engine
