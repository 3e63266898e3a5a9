// Where something new stands in nothing else, for whoever places things without a pointer.
#pragma once

#include <vector>

#include "engine/math/shapes.h"

namespace app {

class SceneHierarchyIterator;

class FreeFloor {
public:
    struct Thing {
        engine::Bounds bounds;
        bool isDecoration = false;  // it stands on furniture, but not on other decoration
    };
    explicit FreeFloor(const SceneHierarchyIterator& home);  // as it is now

    bool IsFreeFor(const Thing& newcomer) const;
    // From a point to those around it, the nearest first. It begins with the point itself.
    static std::vector<engine::Vector3> Ways();

private:
    std::vector<Thing> things;
};

}  // namespace app
